import { remainMs } from '../../game/eagle/eagle';
import { poiItems } from '../list/list';
import type { MapPlace, PlaceItem } from '../types';
import { metersAway } from '../near';

const two = (value: number): string => String(value).padStart(2, '0');

/** How long the eagle's eye stays open. The hours are always shown, or "59:52" could be read as hours and minutes. */
export function eagleLeftText(now?: number): string {
  const s = Math.ceil(remainMs(now) / 1000);
  return `${Math.floor(s / 3600)}:${two(Math.floor(s / 60) % 60)}:${two(s % 60)}`;
}

const isFree = (place: PlaceItem): place is MapPlace => 'id' in place && place.owned === null;

/** The free places nearest to the player. */
export const eagleNearest = (n: number): MapPlace[] =>
  poiItems()
    .filter(isFree)
    .toSorted((a, b) => metersAway(a) - metersAway(b))
    .slice(0, n);
