import { partsOf } from '../../game/chronicle/key';
import { tenyleges } from '../../game/chronicle/owner';
import { tavoliTar } from '../../game/chronicle/remote';
import { player } from '../../game/player/player';
import type { GeoPoint } from '../../map/earth/geo';
import { METERS_PER_LAT, metersPerLon, metersFrom } from '../grid';
import { oncePer } from '../list/onceper';
import { boxOf } from '../list/polygons';
import type { SurveyedPlace } from '../list/survey';
import type { SurfacePatch } from '../types';
import type { LocatedPlace, Search } from './search';

/** Metres by which a new edition may draw a place elsewhere. */
const MOVED = 30;

/** A spot where the map may now have a place that is missing at its old one. */
interface Move {
  from: string;
  to: SurveyedPlace;
  sameName: boolean;
  metres: number;
}

const boxOfPatch = oncePer(({ rings }: SurfacePatch) => boxOf(rings[0] ?? []));

/** Whether the place stands in this wood or water, whose pins may stand elsewhere after a change of its outline. */
function isIn(patch: SurfacePatch, { lon, lat }: GeoPoint): boolean {
  const { minX, minY, maxX, maxY } = boxOfPatch(patch);
  const [x, y] = [MOVED / metersPerLon(lat), MOVED / METERS_PER_LAT];
  return lon >= minX - x && lon <= maxX + x && lat >= minY - y && lat <= maxY + y;
}

/** Whether both can be the same place, described differently by a new edition of the map. */
function isAlike(now: SurveyedPlace['place'], { type, name }: ReturnType<typeof partsOf>): boolean {
  // A new edition may add a place's name, or leave it out.
  if (now.type === type) return now.name === name || now.name === '' || name === '';
  // Early maps had every house of prayer as a church.
  return type === 'church' && now.type === 'monastery' && now.name === name;
}

/** The spots where the map may have this place now: close by, and alike in type and name. */
function movesTo(spots: readonly SurveyedPlace[], held: LocatedPlace): Move[] {
  const before = partsOf(held.key);
  return spots.flatMap((to) => {
    const { place, patch } = to;
    if (!isAlike(place, before)) return [];
    // In whole millimetres, since two pins of a wood are often equally near except for digits that differ by browser.
    const metres = Math.round(1000 * metersFrom(held, place)) / 1000;
    if (metres > MOVED && !(patch && isIn(patch, held))) return [];
    return { from: held.key, to, sameName: before.name !== '' && place.name === before.name, metres };
  });
}

const order = (a: string, b: string) => (a < b ? -1 : 1);

/** Gives each spot to one place: to one of its name first, then to the nearest. Every device finds the same. */
function settle(moves: readonly Move[]): Map<string, SurveyedPlace> {
  const settled = new Map<string, SurveyedPlace>();
  const taken = new Set<string>();
  const best = moves.toSorted(
    (a, b) =>
      Number(b.sameName) - Number(a.sameName) || a.metres - b.metres || order(a.from + a.to.key, b.from + b.to.key),
  );
  for (const { from, to } of best) {
    if (settled.has(from) || taken.has(to.key)) continue;
    settled.set(from, to);
    taken.add(to.key);
  }
  return settled;
}

/** Other players' places that the map lacks too. Their new spots aren't free, though nobody holds them yet. */
const missingRivalPlaces = (shown: ReadonlyMap<string, SurveyedPlace>): LocatedPlace[] =>
  Array.from(tavoliTar().values(), ({ k: key, lon, lat }) => ({ key, lon, lat })).filter(({ key }) => {
    const { owner } = tenyleges(key);
    return owner !== null && owner !== player.name && !shown.has(key);
  });

/** Where the map has the missing places now, by key; nothing for those that are gone. */
export function movesOf(searches: readonly Search[]): Map<string, SurveyedPlace> {
  const shown = new Map(searches.flatMap(({ spots }) => [...spots]));
  const free = [...shown.values()].filter(({ key }) => tenyleges(key).owner === null);
  const moves = searches.flatMap(({ missing, spots }) => {
    const around = free.filter(({ key }) => spots.has(key));
    return missing.flatMap((held) => movesTo(around, held));
  });
  const wanted = [...new Set(moves.map(({ to }) => to))];
  const rivals = missingRivalPlaces(shown).filter((held) => movesTo(wanted, held).length > 0);
  return settle([...moves, ...rivals.flatMap((held) => movesTo(free, held))]);
}
