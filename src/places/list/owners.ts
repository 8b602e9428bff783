import { placesArea, type AreaBox } from '../../foundation/client/api';
import { announce } from '../../foundation/events';
import { load } from '../../game/chronicle/log';
import { MAP_SHIFT_DEGREES, setRemoteArea } from '../../game/chronicle/remote';
import type { GeoPoint } from '../../map/earth/geo';
import { viewer } from '../../view/live';
import { boxOf } from './polygons';

declare module '../../foundation/events' {
  interface AppEvents {
    /** The server reported owners that the game didn't know, or places that are free again. */
    'kestrine:owners': undefined;
  }
}

/** Tiles arrive in bursts: the owners are requested when the list hasn't changed for this long. */
const TERULET_VARAS_MS = 1500;
/** The least time between two requests for the same area. */
const TERULET_FRISS_MS = 60_000;
/** Degrees by which two boxes of the same area may differ. */
const SAME_AREA = 0.005;
/** In degrees; the server takes no box wider than 2. */
const WIDEST = 1.9;
/** Degrees added on each side of the places, so that none of them lies at the edge of the requested box. */
const AROUND = 2 * MAP_SHIFT_DEGREES;

let teruletIdozito: ReturnType<typeof setTimeout> | undefined;
let teruletUtolso: { b: AreaBox; at: number } | undefined;

/** Asks for the owners around these places soon, unless the list is made anew before. */
export function teruletUtemez(places: readonly GeoPoint[]): void {
  clearTimeout(teruletIdozito);
  teruletIdozito = setTimeout(() => void teruletKerdez(places), TERULET_VARAS_MS);
}

async function teruletKerdez(places: readonly GeoPoint[]): Promise<void> {
  if (!places.length) return;
  const b = areaOf(places);
  if (teruletUtolso && isSame(b, teruletUtolso.b) && Date.now() - teruletUtolso.at < TERULET_FRISS_MS) return;
  teruletUtolso = { b, at: Date.now() };
  // After a failure the next list asks again at once, or held places would show as free when the server is back.
  if (!(await askOwners(b))) teruletUtolso = undefined;
}

/**
 * Asks the server who owns these places now, since the owners on the map may be out of date. False without an answer.
 */
export const askOwnersOf = (places: readonly GeoPoint[]): Promise<boolean> => askOwners(boxAround(places));

function boxAround(places: readonly GeoPoint[]): AreaBox {
  const { minX, minY, maxX, maxY } = boxOf(places.map(({ lon, lat }) => [lon, lat]));
  return { minLon: minX - AROUND, minLat: minY - AROUND, maxLon: maxX + AROUND, maxLat: maxY + AROUND };
}

async function askOwners(around: AreaBox): Promise<boolean> {
  const box = asSent(around);
  const log = load();
  const rows = await placesArea(box);
  if (rows && setRemoteArea(box, rows, log)) announce('kestrine:owners');
  return rows !== null;
}

/** Widens the box to the request's five decimals: a place on the edge that wasn't asked about would count as free. */
const asSent = ({ minLon, minLat, maxLon, maxLat }: AreaBox): AreaBox => ({
  minLon: Math.floor(minLon * 1e5) / 1e5,
  minLat: Math.floor(minLat * 1e5) / 1e5,
  maxLon: Math.ceil(maxLon * 1e5) / 1e5,
  maxLat: Math.ceil(maxLat * 1e5) / 1e5,
});

/** The box around the places. One that is too large for the server is cut to the surroundings of the view's focus. */
function areaOf(places: readonly GeoPoint[]): AreaBox {
  const box = boxAround(places);
  const map = viewer();
  const [minLon, maxLon] = cut(box.minLon, box.maxLon, map?.proj.lon(map.cam.focus.x));
  const [minLat, maxLat] = cut(box.minLat, box.maxLat, map?.proj.lat(map.cam.focus.z));
  return { minLon, minLat, maxLon, maxLat };
}

function cut(from: number, to: number, focus = (from + to) / 2): [from: number, to: number] {
  if (to - from <= WIDEST) return [from, to];
  return [Math.max(from, focus - WIDEST / 2), Math.min(to, focus + WIDEST / 2)];
}

const isSame = (a: AreaBox, b: AreaBox): boolean =>
  (['minLon', 'minLat', 'maxLon', 'maxLat'] as const).every((edge) => Math.abs(a[edge] - b[edge]) <= SAME_AREA);
