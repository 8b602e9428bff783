import type { FeatureTags } from '../country';
import type { Land } from '../ground/land';
import { at, distance, type Point } from '../ground/plane';

/** One kind of shop, office or sight, and where it opens. */
export interface Trade {
  tags: FeatureTags;
  /** Used in turn; left out for what has no name of its own, such as a bus stop. */
  names?: readonly string[];
  count: number;
  /** The least distance between two of the kind, in metres. */
  apart: number;
  /** The least and the greatest distance from the middle of the town, in metres. */
  from?: number;
  to?: number;
}

/** Metres between any two spots. If closer, pins would hide each other, and places would leave no room for chests. */
const LEAST_DISTANCE = 27;

/** Opens each trade behind doors that are still free, spread over its part of the land. */
export function openTrades(land: Land, doors: readonly Point[], trades: readonly Trade[]): void {
  const free = doors.map((door) => ({ door, draw: land.random() })).toSorted((a, b) => a.draw - b.draw);
  const middle = at(0, 0);
  for (const { tags, names = [], count, apart, from = 0, to = 2400 } of trades) {
    const opened: Point[] = [];
    for (const { door } of free) {
      if (opened.length === count) break;
      const away = distance(door, middle);
      if (away < from || away > to || opened.some((other) => distance(other, door) < apart)) continue;
      if (land.spots.some((spot) => distance(spot.at, door) < LEAST_DISTANCE)) continue;
      land.spot(door, tags, names[opened.length % names.length]);
      opened.push(door);
    }
  }
}
