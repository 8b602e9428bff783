import type { GeoPoint } from '../../map/earth/geo';
import { doors } from '../doors';
import { countryAt, rememberCountry } from '../maps/openmaps';

const LOOK_AGAIN_MS = 60_000;

let here: string | undefined;
let countryNoteAt = 0;

/** The country where the player stands, once a fix has told it. */
export const ittOrszag = (): string | undefined => here;

/** Follows the player over borders, once a minute. The first fix of a run always counts. */
export async function noteCountry({ lon, lat }: GeoPoint, first: boolean): Promise<void> {
  const now = Date.now();
  if (!first && now - countryNoteAt <= LOOK_AGAIN_MS) return;
  countryNoteAt = now;
  const code = await countryAt(lon, lat);
  rememberCountry(code);
  if (!code || code === here) return;
  const crossed = here !== undefined;
  here = code;
  if (crossed) doors.checkMapUpdate();
}
