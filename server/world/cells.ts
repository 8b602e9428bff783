import { type GeoPoint, R_LAT, R_LON, RADIANS } from '../../src/map/earth/geo';

/** How wide and high a cell is, in metres. All players in a cell share one forecast. */
const SIZE = 30_000;
/** The height of a cell in degrees of latitude. It divides 90 exactly, so that a cell is centred on each pole. */
const HEIGHT = 90 / Math.round((90 * R_LAT) / SIZE);

/** The middle of the cell that a place lies in. Cells are about as wide as high on the whole Earth. */
export function cellMiddle({ lat, lon }: GeoPoint): GeoPoint {
  const middle = Math.round(lat / HEIGHT) * HEIGHT;
  // A whole number of cells goes around the Earth, so that none is cut off at the date line.
  const around = Math.max(1, Math.round((360 * R_LON * Math.cos(middle * RADIANS)) / SIZE));
  const column = Math.floor((lon / 360 + 0.5) * around) % around;
  return { lat: middle, lon: ((column + 0.5) / around - 0.5) * 360 };
}
