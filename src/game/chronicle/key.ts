import { Projection } from '../../map/earth/geo';

/** What a place's key is made of. */
export interface KeyedPlace {
  type: string;
  /** The name in the map data, not the name that the game shows. */
  name?: string | null;
  lon?: number | null;
  lat?: number | null;
  /** Metres in the view's projection, for places whose degrees aren't known. */
  x?: number;
  z?: number;
}

/**
 * The middle of the first country map. It must never change: keys contain positions measured from here, and everything
 * about a place is stored under its key.
 */
const KULCS_ORIGO = {
  lat: (45732067 / 1e6 + 48589212 / 1e6) / 2,
  lon: (16108446 / 1e6 + 22906494 / 1e6) / 2,
};

const KULCS_VETITES = new Projection(KULCS_ORIGO.lat, KULCS_ORIGO.lon);

/** How many metres the position in a key may be off, since the stored degrees are rounded. */
const KULCS_TUR = 5;

const metres = (lon: number, lat: number) => ({
  x: Math.round(KULCS_VETITES.x(lon)),
  z: Math.round(KULCS_VETITES.z(lat)),
});

/** A place's key: the same on every device, on the server and on every map. */
export function poiKey(item?: KeyedPlace | null): string {
  if (!item) return '';
  const { lon, lat } = item;
  const { x, z } =
    Number.isFinite(lon) && Number.isFinite(lat)
      ? metres(lon as number, lat as number)
      : { x: Math.round(item.x ?? NaN), z: Math.round(item.z ?? NaN) };
  return `${item.name ?? ''}|${item.type}|${x},${z}`;
}

/** The type and the name that a key contains. */
export function partsOf(key: string): { type: string; name: string } {
  const [, name = '', type = ''] = /^(.*)\|([^|]*)\|[^|]*$/s.exec(key) ?? [];
  return { type, name };
}

/** Converts an old key to today's form. Old keys were measured from the middle of the map that was installed. */
export function kanonikus(key: string, lon?: number | null, lat?: number | null): string {
  const [, head, oldX, oldZ] = /^(.*\|)(-?\d+),(-?\d+)$/s.exec(key) ?? [];
  if (head === undefined || lon == null || lat == null) return key;
  const { x, z } = metres(lon, lat);
  if (!Number.isFinite(x) || !Number.isFinite(z)) return key;
  const isNear = Math.abs(x - Number(oldX)) <= KULCS_TUR && Math.abs(z - Number(oldZ)) <= KULCS_TUR;
  return isNear ? key : `${head}${x},${z}`;
}
