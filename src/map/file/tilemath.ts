import type { GeoBBox } from './types';

const RADIANS = Math.PI / 180;

export function lon2tileX(lon: number, z: number): number {
  return Math.floor(((lon + 180) / 360) * 2 ** z);
}

/** The tile row that holds a latitude. A row includes its north edge. */
export function lat2tileY(lat: number, z: number): number {
  const mercator = Math.log(Math.tan(lat * RADIANS) + 1 / Math.cos(lat * RADIANS));
  const row = Math.floor(((1 - mercator / Math.PI) / 2) * 2 ** z);
  // Rounding may put an edge into the row above.
  if (lat <= tileY2lat(row + 1, z)) return row + 1;
  return lat > tileY2lat(row, z) ? row - 1 : row;
}

/** The west edge of a tile column. */
export function tileX2lon(x: number, z: number): number {
  return (x / 2 ** z) * 360 - 180;
}

/** The north edge of a tile row. */
export function tileY2lat(y: number, z: number): number {
  const n = Math.PI - (2 * Math.PI * y) / 2 ** z;
  return Math.atan((Math.exp(n) - Math.exp(-n)) / 2) / RADIANS;
}

export function csempeBBox(x: number, y: number, z: number): GeoBBox {
  return {
    minLat: tileY2lat(y + 1, z),
    minLon: tileX2lon(x, z),
    maxLat: tileY2lat(y, z),
    maxLon: tileX2lon(x + 1, z),
  };
}
