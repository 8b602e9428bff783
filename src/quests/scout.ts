import type { KeyedPlace } from '../game/chronicle/key';
import { askGarrison } from '../game/holdings/garrisons';
import type { GeoPoint } from '../map/earth/geo';
import { askOwnersOf } from '../places/list/owners';

/** Learns whose the place is by now, and by whom it is guarded: what it costs to win depends on both. */
export const refreshHolder = (place: KeyedPlace & GeoPoint): Promise<void> => askGarrison(place, askOwnersOf([place]));
