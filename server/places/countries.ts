/** The country of a position as two small letters; nothing where no known country lies. */
export type CountryLookup = (lon: number, lat: number) => string | undefined;

type Box = [minLon: number, minLat: number, maxLon: number, maxLat: number];

/** Rough: a strip beyond a border counts with the country whose box comes first. */
const BOXES: [country: string, box: Box][] = [
  ['hu', [16.1, 45.73, 22.91, 48.59]],
  ['hr', [13.35, 42.3, 19.45, 46.56]],
];

export const countryByBox: CountryLookup = (lon, lat) =>
  BOXES.find(([, [west, south, east, north]]) => lon >= west && lon <= east && lat >= south && lat <= north)?.[0];
