import type { WorldPoint } from '../../map/earth/geo';
import { distanceSq } from '../../view/camera/view';
import { placeId } from '../types';

/** What decides whether a place gets a pin. Places of the map have an `id`, those that the game makes a `key`. */
export interface Ranked extends WorldPoint {
  type: string;
  id?: string;
  key?: string;
}

/** How many pins each of the four groups of places may have, and two distances in world metres. */
export interface RankRules {
  claimable: number;
  boards: number;
  wells: number;
  extras: number;
  /** The distance from the player within which every place shows. */
  near: number;
  /** The distance from the focus within which every chest shows, to lure the player from afar. */
  chests: number;
}

type Budget = 'claimable' | 'boards' | 'wells' | 'extras';

const BUDGETS: Partial<Record<string, Budget>> = { board: 'boards', well: 'wells' };

const budgetOf = ({ id, type }: Ranked): Budget => (id === undefined ? (BUDGETS[type] ?? 'extras') : 'claimable');

/**
 * The places that may have a pin, those nearest to the focus first. Some of what the game makes differs from player to
 * player, so none of it takes the pin of a place that can be owned.
 */
export function rankPoi<P extends Ranked>(
  places: readonly P[],
  focus: WorldPoint,
  marker: WorldPoint,
  rules: RankRules,
): P[] {
  const shown = { claimable: 0, boards: 0, wells: 0, extras: 0 };

  const mayShow = (place: P, budget: Budget, awaySq: number): boolean => {
    if (distanceSq(place, marker) <= rules.near ** 2) return true;
    if (place.type === 'treasure' && awaySq <= rules.chests ** 2) return true;
    // Boards and wells reach no further than the places that can be owned.
    const isFar = (budget === 'boards' || budget === 'wells') && shown.claimable >= rules.claimable;
    return !isFar && shown[budget] < rules[budget];
  };

  return places
    .map((place) => ({ place, awaySq: distanceSq(place, focus) }))
    .toSorted((a, b) => a.awaySq - b.awaySq || (placeId(a.place) < placeId(b.place) ? -1 : 1))
    .filter(({ place, awaySq }) => {
      const budget = budgetOf(place);
      if (!mayShow(place, budget, awaySq)) return false;
      shown[budget] += 1;
      return true;
    })
    .map(({ place }) => place);
}
