import type { GeoPoint } from '../map/earth/geo';
import { ittOrszag, setCountryHere } from './here';
import { countryAt, rememberCountry } from './openmaps';
import { checkMapUpdate } from './updates';

const LOOK_AGAIN_MS = 60_000;

let countryNoteAt = 0;

/** Looks up the player's country, at most once a minute, though always for the first position since the start. */
export async function noteCountry({ lon, lat }: GeoPoint, first: boolean): Promise<void> {
  const now = Date.now();
  if (!first && now - countryNoteAt <= LOOK_AGAIN_MS) return;
  countryNoteAt = now;
  const code = await countryAt(lon, lat);
  rememberCountry(code);
  if (!code || code === ittOrszag()) return;
  const crossed = ittOrszag() !== undefined;
  setCountryHere(code);
  if (crossed) void checkMapUpdate();
}
