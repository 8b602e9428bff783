import { readFileSync } from 'node:fs';
import { Countries, type BordersFile } from '../../src/map/earth/countries';

const file = new URL('../../public/data/countries.json', import.meta.url);
const countries = new Countries(JSON.parse(readFileSync(file, 'utf8')) as BordersFile);

/** The code of the country at a position, in lower case; null where no country is near. */
export const countryAt = (lon: number, lat: number): string | null => countries.codeAt(lon, lat);

/** The codes of all countries that `countryAt` knows. */
export const COUNTRIES = Object.keys(countries.data.countries);
