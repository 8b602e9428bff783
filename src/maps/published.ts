import { signedMapUrl } from '../map/download/mapauth';
import { remoteVersion, versionOf } from '../map/download/mapupdate';
import { maps } from './openmaps';

/** The countries whose map on this device is the current edition of the map service. */
export async function upToDateCountries(): Promise<Set<string>> {
  const codes = new Set<string>();
  for (const { country, comment } of maps()) {
    const version = versionOf(comment);
    if (!country || !version) continue;
    const remote = await remoteVersion(await signedMapUrl(country));
    if (remote?.version === version) codes.add(country);
  }
  return codes;
}
