import { CONFIG } from '../../foundation/config/config';
import { poiKey } from '../../game/chronicle/key';
import { positionKey } from '../../map/earth/cells';
import type { TileRecord } from '../../view/live';
import { gridStep } from '../grid';
import type { MapPlace, RawPlace, SurfacePatch } from '../types';
import { csoportSzures } from './csoport';
import { oncePer } from './onceper';
import { collectPois } from './tileplaces';

/** A place of the map, whoever owns it. */
export interface SurveyedPlace {
  /** As `poiKey` makes it. */
  key: string;
  place: Pick<MapPlace, 'id' | 'type' | 'name' | 'lon' | 'lat'>;
  /** The wood, water or the like that the place stands for, perhaps together with other places. */
  patch?: SurfacePatch;
}

export interface GroupRule {
  /** The least size of a group by type. */
  min: Partial<Record<string, number>>;
  /** Places within so many metres belong together. */
  m: number;
}

/** The rule that leaves out woods and waters too small for a place; null when none is too small. */
export function csoportSzabaly(): GroupRule | null {
  const { enabled, minGroup: min, groupMeters } = CONFIG.poi.surface;
  if (!enabled || !Object.values(min).some((least) => least > 1)) return null;
  return { min, m: groupMeters ?? 1.5 * gridStep() };
}

export type SurveyTile = Pick<TileRecord, 'key' | 'features' | 'poiFeatures'>;

let last: { tiles: readonly SurveyTile[]; spots: readonly SurveyedPlace[] } = { tiles: [], spots: [] };

/** The places that these tiles give together, kept until the tiles change. */
export function survey(tiles: readonly SurveyTile[]): readonly SurveyedPlace[] {
  const same = tiles.length === last.tiles.length && tiles.every((tile, i) => tile === last.tiles[i]);
  if (!same) last = { tiles, spots: surveyedPlaces(tiles) };
  return last.spots;
}

/** The places that tiles give together, also when they aren't on the map. The result isn't kept. */
export function surveyedPlaces(tiles: readonly SurveyTile[]): SurveyedPlace[] {
  // Sorted by key, not in the order of arrival, so that every device gets the same result.
  const all = tiles.toSorted((a, b) => (a.key < b.key ? -1 : 1)).flatMap(collectPois);
  const rule = csoportSzabaly();
  const spots = new Map<string, SurveyedPlace>();
  for (const raw of rule ? csoportSzures(all, rule.min, rule.m) : all) {
    const spot = spotOf(raw);
    if (!spots.has(spot.place.id)) spots.set(spot.place.id, spot);
  }
  return [...spots.values()];
}

const spotOf = oncePer(({ type, name, lon, lat, folt: patch }: RawPlace): SurveyedPlace => {
  const id = `${type}|${name}|${positionKey({ lon, lat })}`;
  const place = { id, type, name, lon, lat };
  return { key: poiKey(place), place, patch };
});
