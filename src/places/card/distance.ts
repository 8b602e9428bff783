import { LOCALE, t } from '../../foundation/text/strings';
import type { WorldPoint } from '../../map/earth/geo';
import { metersAway } from '../near';

function written(value: number, decimals: number): string {
  const digits = { minimumFractionDigits: decimals, maximumFractionDigits: decimals };
  return value.toLocaleString(LOCALE, { ...digits, useGrouping: false });
}

/** A distance in metres as text: the longer it is, the more it is rounded. */
export function distanceText(m: number): string {
  if (m < 1000) return t('poi.distanceM', { m: written(m, m < 10 ? 1 : 0) });
  return t('poi.distanceKm', { km: written(m / 1000, m < 10_000 ? 2 : 1) });
}

/** How far the player is from the place. */
export const poiDistanceText = (place: WorldPoint): string => distanceText(metersAway(place));
