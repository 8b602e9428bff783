import { flatDistance, type GeoPoint } from '../../map/earth/geo';
import type { WalkCheckpoint } from '../../map/walks/types';
import { tourCfg } from './settings';
import type { TourState } from './state';

/** A gap without positions, as when the phone was in a pocket: the last known position before it, and its times. */
export interface Unseen extends GeoPoint {
  /** When the gap began and ended, in milliseconds since 1970. */
  at: number;
  until: number;
  /** Metres along the route to the checkpoint reached last. */
  cpAt: number;
  /** Metres in a straight line from that checkpoint to the last known position. */
  beyond: number;
  /** The gap before this one, if it may still explain how the player came here. */
  before: Unseen | undefined;
}

/** A position of a player on a tour. */
export interface TourFix extends GeoPoint {
  at: number;
  /** The last gap without positions; kept until the player is certainly at a checkpoint. */
  unseen: Unseen | undefined;
}

/** The shortest time without positions that counts as a gap. */
const AWAY_MS = 60_000;
/** For this long after a gap, a phone may still report where it was before. */
const STALE_MS = 30_000;
/** Metres a second: whoever is faster runs, or takes the bus. */
const WALK_SPEED = 7 / 3.6;
/** The least distance between a way's ends, as a share of its length: a loop could be "walked" by standing still. */
const STRAIGHT = 0.2;

/** The checkpoint reached last, or the start. */
const lastStop = ({ cps, next, start }: TourState): GeoPoint => cps[next - 1] ?? start;

/** Whether the player is certainly at the checkpoint reached last. */
export const isSeenAtStop = (tour: TourState, at: GeoPoint, unseen: Unseen, now: number): boolean =>
  now - unseen.until >= STALE_MS && flatDistance(lastStop(tour), at) <= tourCfg().radius;

/**
 * Where the player was last seen before a gap of a minute without positions; undefined without such a gap. After a
 * restart, the game remembers no position, and uses the last checkpoint instead.
 */
export function unseenSince(tour: TourState, last: TourFix | undefined, now: number): Unseen | undefined {
  const stop = lastStop(tour);
  const { lon, lat, at, unseen } = last ?? { ...stop, at: tour.cpTime, unseen: undefined };
  if (!tour.started || now - at < AWAY_MS) return unseen;
  const beyond = flatDistance(stop, { lon, lat });
  // The earlier gap still counts, since after it the phone may have reported only old positions. It no longer counts if
  // the last position was at a checkpoint reached since then.
  const before = unseen?.cpAt === tour.cpAt || beyond > tourCfg().radius ? unseen : undefined;
  return { lon, lat, at, until: now, cpAt: tour.cpAt, beyond, before };
}

/** Whether a player may have walked to a checkpoint unseen since the start of this gap, or of one before it. */
export function isWalked(point: WalkCheckpoint, since: Unseen | undefined, now: number): boolean {
  if (!since) return false;
  const way = point.at - since.cpAt;
  const fits = way - since.beyond <= (WALK_SPEED * (now - since.at)) / 1000;
  return (fits && flatDistance(since, point) >= STRAIGHT * way) || isWalked(point, since.before, now);
}
