import { isLoggedIn } from '../../foundation/client/auth';
import { CONFIG } from '../../foundation/config/config';
import { listen } from '../../foundation/events';
import { asText, isRecord, storedRecord } from '../../foundation/stored';
import { releasePlace, siegeKeys } from '../../game/chronicle/claim';
import { load } from '../../game/chronicle/log';
import { tenyleges } from '../../game/chronicle/owner';
import { myPlaces } from '../../game/chronicle/queries';
import { lastOwnerChange } from '../../game/chronicle/rows';
import { moveHolding, moveSiege } from '../../game/holdings/move';
import { player } from '../../game/player/player';
import { lat2ty, lon2tx, type GeoPoint } from '../../map/earth/geo';
import { getCountries, isCovered, mapClient, maps } from '../../maps/openmaps';
import { upToDateCountries } from '../../maps/published';
import { afterFirstSync, hasAccountState, settled } from '../../sync/sync';
import { isShown } from '../../windows/calm';
import { askOwnersOf } from '../list/owners';
import { poiReq } from '../list/placetypes';
import { movesOf } from './moves';
import { search, type LocatedPlace, type ReadTile, type Search, type TileAt } from './search';
import { mapSignature } from './signature';

/** How long the check waits, so that the view's tiles load first. */
const WAIT_MS = 4000;

/** A place so close to a border, in degrees of latitude, may be in the neighbour's map only: 3 km. */
const BORDER = 3 / 111;

/** The last complete check. */
const BIRTOK_ELLENORZES = storedRecord<{ sig: string; who: string; at: number }>({
  name: 'placecheck',
  read: (stored) =>
    isRecord(stored) ? { sig: asText(stored.sig), who: asText(stored.who), at: Number(stored.at) || 0 } : undefined,
});

let vanishFut: Promise<void> | undefined;

/**
 * Looks for places that the player holds or besieges and a new map lacks, after the game has learnt from the server
 * what other devices did.
 */
export function watchVanishedPlaces(zoom: number): void {
  const checkSoon = () => void setTimeout(() => void checkVanishedPlaces(zoom), WAIT_MS);
  afterFirstSync(checkSoon);
  listen('kestrine:maps', checkSoon);
}

/** Starts the check, unless it is under way. */
export function checkVanishedPlaces(zoom: number): Promise<void> {
  vanishFut ??= vanishedCheck(zoom)
    .catch((error: unknown) => console.warn('birtok-ellenőrzés', error))
    .finally(() => (vanishFut = undefined));
  return vanishFut;
}

async function vanishedCheck(zoom: number): Promise<void> {
  const isReady = settled() && isLoggedIn() && hasAccountState() && maps().length > 0;
  if (!CONFIG.vanished.enabled || !isReady || player.name === '') return;
  const now = { sig: mapSignature(maps()), who: player.name };
  const last = BIRTOK_ELLENORZES.get();
  if (last?.sig === now.sig && last.who === now.who) return;

  const { places, all } = await judgeable([...myPlaces(), ...besieged()]);
  let complete = all;
  const read = tileReader(zoom);
  const searches: Search[] = [];
  for (const { tile, held } of byTile(places, zoom)) {
    const found = await search(held, tile, CONFIG.vanished.details, read);
    if (found?.missing.length === 0) continue;
    // The places around a missing one may belong to other players.
    if (found && (await askOwnersOf(around(found)))) searches.push(found);
    else complete = false;
  }
  // Waits while a card is open: the card would go on showing a place that has vanished, and let the player post guards
  // there.
  while (isShown('poi-popup')) await new Promise((resolve) => setTimeout(resolve, WAIT_MS));
  const isSame = isLoggedIn() && player.name === now.who && mapSignature(maps()) === now.sig;
  // The map or the player may have changed meanwhile.
  if (!isSame) {
    await vanishedCheck(zoom);
    return;
  }
  // Only those that are still the player's: what a rival has won meanwhile comes as news from the server.
  settleHoldings(missingIn(searches, ({ key }) => tenyleges(key).owner === player.name));
  // After the holdings: only this player's devices know of the sieges, and every device must move holdings alike.
  const sieges = siegeKeys();
  followSieges(missingIn(searches, ({ key }) => sieges.has(key)));
  if (complete) BIRTOK_ELLENORZES.set({ ...now, at: Date.now() });
}

interface Known {
  key: string;
  lon?: number | null;
  lat?: number | null;
}

const besieged = (): Known[] => [...siegeKeys()].map((key) => ({ ...load().get(key), key }));

const isLocated = (place: Known): place is LocatedPlace => place.lon != null && place.lat != null;

/** The places whose surroundings this device has in the newest maps. `all`: no other place waits for a newer map. */
async function judgeable(known: readonly Known[]): Promise<{ places: LocatedPlace[]; all: boolean }> {
  const countries = await getCountries();
  const covered = known
    .filter(isLocated)
    .map((place) => {
      const { lon, lat } = place;
      return { place, codes: [countries.codeAt(lon, lat) ?? '', ...countries.codesNear(lon, lat, BORDER)] };
    })
    // The others are judged when their maps arrive.
    .filter(({ place: { lon, lat }, codes }) => codes.every((code) => isCovered(code, lon, lat)));
  if (covered.length === 0) return { places: [], all: true };
  const current = await upToDateCountries();
  const places = covered.filter(({ codes }) => codes.every((code) => current.has(code))).map(({ place }) => place);
  return { places, all: places.length === covered.length };
}

function byTile(places: readonly LocatedPlace[], zoom: number) {
  const groups = new Map<string, { tile: TileAt; held: LocatedPlace[] }>();
  for (const place of places) {
    const tile = [lon2tx(place.lon, zoom), lat2ty(place.lat, zoom)] as const;
    const group = groups.get(tile.join()) ?? { tile, held: [] };
    group.held.push(place);
    groups.set(tile.join(), group);
  }
  return groups.values();
}

/** Asks the worker for each tile once. */
function tileReader(zoom: number): ReadTile {
  const known = new Map<string, ReturnType<ReadTile>>();
  return ([x, y], detail) => {
    const key = `${zoom}/${x}/${y}`;
    const tile =
      known.get(`${key}/${detail}`) ??
      mapClient.tile(zoom, x, y, detail, null, poiReq()).then(
        ({ meta, features, poiFeatures = null }) => (meta.maps.length > 0 ? { key, features, poiFeatures } : null),
        () => undefined,
      );
    known.set(`${key}/${detail}`, tile);
    return tile;
  };
}

const around = ({ missing, spots }: Search): GeoPoint[] => [
  ...missing,
  ...Array.from(spots.values(), ({ place }) => place),
];

/** Copies of the searches that keep only the wanted ones of their missing places. */
const missingIn = (searches: readonly Search[], isWanted: (place: LocatedPlace) => boolean): Search[] =>
  searches.map(({ missing, spots }) => ({ missing: missing.filter(isWanted), spots }));

/** A holding that the map now shows elsewhere stays the player's. For one that the map lacks, the player is paid. */
function settleHoldings(searches: readonly Search[]): void {
  const coins = Math.max(0, Math.round(CONFIG.vanished.coins));
  const moves = movesOf(searches);
  for (const { key } of searches.flatMap(({ missing }) => missing)) {
    const to = moves.get(key);
    if (to && moveHolding(key, { key: to.key, ...to.place })) continue;
    // The claim's id makes sure that the player's devices pay once between them, and again if the place is won again.
    const { id = key } = lastOwnerChange(load().get(key)) ?? {};
    if (!releasePlace(key, 'vanished')) continue;
    if (coins > 0) player.addGift(`place ${id}`, coins);
    console.info('eltűnt birtok:', key);
  }
}

function followSieges(searches: readonly Search[]): void {
  for (const [from, to] of movesOf(searches)) moveSiege(from, { key: to.key, ...to.place });
}
