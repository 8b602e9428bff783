import { currentUser } from '../../foundation/client/auth';
import { CONFIG } from '../../foundation/config/config';
import { announce, listen } from '../../foundation/events';
import { siegeKeys } from '../../game/chronicle/claim';
import { tenyleges } from '../../game/chronicle/owner';
import { player } from '../../game/player/player';
import type { PointTest } from '../../map/earth/cells';
import { lat2ty, lon2tx, type Projection } from '../../map/earth/geo';
import { viewer, type TileRecord } from '../../view/live';
import * as boards from '../made/boards';
import * as custompoi from '../made/custompoi';
import * as forage from '../made/forage';
import * as kut from '../made/kut';
import * as treasure from '../made/treasure';
import type { GeneratedPlace, MapPlace, PlaceItem } from '../types';
import { teruletUtemez } from './owners';
import { isOffLimits } from './offlimits';
import { initPoiTypes } from './placetypes';
import { foglalhatoKozel, thinPois } from './room';
import { survey, type SurveyedPlace } from './survey';
import { collectPois } from './tileplaces';
import { isOffshore, tengeren, vizen } from './water';

declare module '../../foundation/events' {
  interface AppEvents {
    /** The list of places was made anew. */
    'kestrine:places': undefined;
    /** The player has found all that a forage point hides. `n`: the finds of the last search; `done` is always true. */
    'kestrine:forage': { key: string; done: boolean; n: number };
  }
}

let items: readonly PlaceItem[] = [];
let version = 0;
let dirty = true;
let customN = 0;

/** The places in the loaded part of the map. Each rebuild makes new objects. */
export const poiItems = (): readonly PlaceItem[] => items;

/** Rises with every rebuild. */
export const poiVersion = (): number => version;

/** Whether the list must be made anew before it is looked at. */
export const poiDirty = (): boolean => dirty;

/** How many places of the game server are in the list. */
export const poiCustomN = (): number => customN;

/** Call this when something that the list shows has changed: the list is then made anew. */
export const placesChanged = (): void => void (dirty = true);

/** Whether the game made the place: such a place has no owner, no chronicle and no trials. */
export const sajatHely = (item: PlaceItem): item is GeneratedPlace => !('id' in item);

/** Begins to follow what changes the list. From now on, places are requested with the tiles. */
export function startPlaces(): void {
  initPoiTypes();
  const news = [
    'kestrine:auth',
    'kestrine:claim',
    'kestrine:custompoi',
    'kestrine:forage',
    'kestrine:lost',
    'kestrine:owners',
    'kestrine:reconciled',
    'kestrine:sync',
    'kestrine:synced',
    'kestrine:won',
  ] as const;
  for (const name of news) listen(name, placesChanged);
  player.onRename(placesChanged);
}

/** Called when a tile comes onto the map. Its places are read at once, while the frame has time for it. */
export function tileStored(tile: TileRecord): void {
  collectPois(tile);
  placesChanged();
}

/** Makes the list anew from the tiles on the map. This is slow, so the caller decides how often it happens. */
export function rebuildPoiList(): void {
  const map = viewer();
  if (!map) return;
  dirty = false;
  const tiles = [...map.tiles.records.values()].filter(({ stale }) => !stale);
  const places = withOwners(survey(tiles), map.proj);
  const shared = custompoi.points();
  const generated = [...madeAmong(places, tiles, map.proj), ...shared].map((made): GeneratedPlace => {
    return { x: map.proj.x(made.lon), z: map.proj.z(made.lat), owned: null, near: false, ...made };
  });
  items = [...thinPois(places), ...generated];
  customN = shared.length;
  version += 1;
  teruletUtemez(places);
  announce('kestrine:places');
}

function withOwners(spots: readonly SurveyedPlace[], proj: Projection): MapPlace[] {
  const me = player.name;
  const besieged = siegeKeys();
  return spots.map(({ key, place }) => {
    const { owner } = tenyleges(key);
    const mine = owner === me;
    const others = owner === null ? null : 'other';
    // `...place` comes last: if it came first, making the object would take many times as long.
    return {
      x: proj.x(place.lon),
      z: proj.z(place.lat),
      owned: mine ? 'mine' : others,
      siege: !mine && besieged.has(key),
      near: false,
      ...place,
    };
  });
}

/** The places that the game adds to those of the map. */
function madeAmong(places: readonly MapPlace[], tiles: readonly TileRecord[], proj: Projection) {
  const isWet: PointTest = (lon, lat) => vizen(tiles, lon, lat);
  const isLoaded: PointTest = (lon, lat) => tiles.some(({ z, x, y }) => x === lon2tx(lon, z) && y === lat2ty(lat, z));
  const sites = tiles.flatMap((tile) => tile.sites);
  const chestSites = sites.filter(({ cat }) => treasure.siteCats().includes(cat));
  const townhalls = places.filter(({ type }) => type === 'townhall');
  const forbiddenGround = (m: number) => ({ vizen: isWet, foglalt: foglalhatoKozel(places, m, proj) });
  const drawn = [
    ...forage.points(places).filter(({ lon, lat }) => !tengeren(tiles, lon, lat)),
    ...treasure.points(chestSites, currentUser()?.id, forbiddenGround(CONFIG.treasure.clearMeters)),
    ...kut.points(sites, forbiddenGround(CONFIG.well.clearMeters)),
  ];
  return [
    // Filtered only after the random draw: if these places were left out before, others would be drawn instead.
    ...drawn.filter(({ lon, lat }) => !isOffLimits(tiles, lon, lat) && !isOffshore(tiles, lon, lat)),
    ...boards.points(sites, townhalls, forbiddenGround(CONFIG.missions.clearMeters), isLoaded),
  ];
}
