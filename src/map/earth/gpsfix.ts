import { CONFIG } from '../../foundation/config/config';
import { flatDistance, type GeoPoint } from './geo';

interface Position extends GeoPoint {
  /** Metres. */
  accuracy?: number | undefined;
}

export interface AcceptedFix extends Position {
  /** False if the marker stays where it is. The position is then the one already shown. */
  moved: boolean;
}

/** The part of the device's coordinates that is used. */
export type FixCoords = Pick<GeolocationCoordinates, 'longitude' | 'latitude'> & { accuracy?: number | null };

/** In metres. Fixes less accurate than this may jump about while the player stands still. */
const COARSE_M = 40;

export const isCoarse = (accuracy = 0): boolean => accuracy > COARSE_M;

/** The position on screen; `at` is the time of the last fix that confirmed or moved it. */
let shown: (Position & { at: number }) | undefined;
/** The last accepted fix. While the player stands still, the position on screen may differ from it. */
let latest: Position | undefined;
/** Whether any fix since the last `reset` was exact; some devices never give one. */
let canBeExact = false;

function settings() {
  const { enabled, minMoveM, moveFactor, maxHoldM, worseFactor, worseAllowM, staleMs } = CONFIG.geolocation.fix;
  return {
    enabled,
    minMoveM: minMoveM || 4,
    moveFactor: moveFactor || 0.5,
    maxHoldM: maxHoldM || 25,
    worseFactor: worseFactor || 2,
    worseAllowM: worseAllowM || 10,
    staleMs: staleMs || 20_000,
  };
}

/**
 * Judges a fix, so that the marker follows the player and not the noise. Returns nothing for a fix to ignore: one
 * without a position, or one much less accurate than the position on screen, while that is recent.
 */
export function accept(coords: FixCoords, now = Date.now()): AcceptedFix | undefined {
  const { longitude: lon, latitude: lat } = coords;
  if (!Number.isFinite(lon) || !Number.isFinite(lat)) return undefined;
  const accuracy = Number.isFinite(coords.accuracy) ? Math.max(0, Number(coords.accuracy)) : undefined;
  const fix = { lon, lat, accuracy };
  const { enabled, minMoveM, moveFactor, maxHoldM, worseFactor, worseAllowM, staleMs } = settings();

  if (shown && enabled) {
    const isFresh = now - shown.at < staleMs;
    // If either accuracy is unknown, the comparison with NaN is false.
    const isWorse = Number(accuracy) > Number(shown.accuracy) * worseFactor + worseAllowM;
    if (isFresh && isWorse) return undefined;
  }
  latest = fix;
  canBeExact ||= !isCoarse(accuracy);
  const deadBand = Math.min(maxHoldM, Math.max(minMoveM, (accuracy ?? 0) * moveFactor));
  if (shown && enabled && flatDistance(fix, shown) <= deadBand) {
    shown = { ...shown, accuracy, at: now };
    return { lon: shown.lon, lat: shown.lat, accuracy, moved: false };
  }
  shown = { ...fix, at: now };
  return { ...fix, moved: true };
}

/** The position on screen; nothing before the first fix. */
export function current(): Position | undefined {
  return shown && { lon: shown.lon, lat: shown.lat, accuracy: shown.accuracy };
}

/** The last fix; nothing while it is rough on a device that has given exact ones. */
export const measuredPosition = (): GeoPoint | undefined =>
  latest && canBeExact && isCoarse(latest.accuracy) ? undefined : latest;

const metersFrom = (at: GeoPoint | undefined, point: GeoPoint) => (at ? flatDistance(at, point) : Infinity);

/** Metres from the player to a point, by the position on screen or by the last fix: whichever is nearer. */
export const metersTo = (point: GeoPoint): number =>
  Math.min(metersFrom(shown, point), metersFrom(measuredPosition(), point));

/** Forgets all fixes, so that the next one counts as the first. */
export function reset(): void {
  shown = latest = undefined;
  canBeExact = false;
}
