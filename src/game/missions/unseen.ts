import { flatDistance, type GeoPoint } from '../../map/earth/geo';
import type { WalkCheckpoint } from '../../map/walks/types';
import { tourCfg } from './settings';
import type { TourState } from './state';

/** The last known position of a player on a tour before the phone was put away. */
export interface Unseen extends GeoPoint {
  /** Milliseconds since 1970. */
  at: number;
  /** `cpAt`: metres along the route to the checkpoint reached last; `beyond`: metres from there in a straight line. */
  cpAt: number;
  beyond: number;
}

/** A position of a player on a tour. */
export interface TourFix extends GeoPoint {
  at: number;
  /** The start of a gap without positions; kept until the player is seen at another checkpoint. */
  unseen: Unseen | undefined;
}

const AWAY_MS = 60_000;
/** Metres a second: whoever is faster runs, or takes the bus. */
const WALK_SPEED = 7 / 3.6;
/** The least distance between a way's ends, as a share of its length: a loop could be "walked" by standing still. */
const STRAIGHT = 0.2;

/** The checkpoint reached last, or the start. */
const lastStop = ({ cps, next, start }: TourState): GeoPoint => cps[next - 1] ?? start;

export const isAtLastStop = (tour: TourState, at: GeoPoint): boolean =>
  flatDistance(lastStop(tour), at) <= tourCfg().radius;

/**
 * Where the player was last seen before a gap of a minute without positions; undefined without such a gap. After a
 * restart, the game remembers no position, and uses the last checkpoint instead.
 */
export function unseenSince(tour: TourState, last: TourFix | undefined, now: number): Unseen | undefined {
  if (last?.unseen) return last.unseen;
  const stop = lastStop(tour);
  const { lon, lat, at } = last ?? { ...stop, at: tour.cpTime };
  if (!tour.started || now - at < AWAY_MS) return undefined;
  return { lon, lat, at, cpAt: tour.cpAt, beyond: flatDistance(stop, { lon, lat }) };
}

/** Whether a player may have walked to a checkpoint unseen. */
export function isWalked(point: WalkCheckpoint, since: Unseen | undefined, now: number): boolean {
  if (!since) return false;
  const way = point.at - since.cpAt;
  const fits = way - since.beyond <= (WALK_SPEED * (now - since.at)) / 1000;
  return fits && flatDistance(since, point) >= STRAIGHT * way;
}
