import { flatDistance, type GeoPoint } from '../../map/earth/geo';
import { isCoarse } from '../../map/earth/gpsfix';

const LEAST_STEP_M = 5;

export interface Walk {
  /** The last position that counted. */
  from?: GeoPoint | undefined;
  /** Metres walked that don't make a whole experience point yet. */
  rest: number;
}

/** The experience points for the way to this fix, one for every `perMeters` metres. Changes `walk`. */
export function walkPoints(walk: Walk, at: GeoPoint, accuracy: number | undefined, perMeters: number): number {
  if (!perMeters) return 0;
  if (isCoarse(accuracy)) {
    walk.from = undefined;
    return 0;
  }
  const way = walk.from ? flatDistance(at, walk.from) : 0;
  if (walk.from && way < LEAST_STEP_M) return 0;
  walk.from = at;
  walk.rest += way;
  const points = Math.floor(walk.rest / perMeters);
  walk.rest -= points * perMeters;
  return points;
}
