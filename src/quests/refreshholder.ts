import type { KeyedPlace } from '../game/chronicle/key';
import { askGarrison } from '../game/holdings/garrisons';
import type { GeoPoint } from '../map/earth/geo';
import { askOwnersOf } from '../places/list/owners';

/** Asks the server who holds the place now and how it is guarded: what the player must still win depends on both. */
export const refreshHolder = (place: KeyedPlace & GeoPoint): Promise<void> => askGarrison(place, askOwnersOf([place]));
