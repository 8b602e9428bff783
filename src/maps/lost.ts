import { countryName } from '../foundation/config/helpers';
import { t } from '../foundation/text/strings';
import { isDismissed, offerLoads, showOffer } from './offer';
import { adoptMaps, mapClient, maps, type OpenMap } from './openmaps';
import { jatekosTerkepe } from './updates';

/**
 * Looks for open maps whose files can't be read any more. The player's own is offered again, and what is drawn of it
 * stays; the game goes on without the others. False when there is nothing that the player could do.
 */
export async function mendMaps(): Promise<boolean> {
  if (offerLoads()) return true;
  // Whatever keeps them all from opening, a new download may help.
  const readable = await mapClient.open().then(
    (opened) => new Set(opened.maps.map(({ code }) => code)),
    () => new Set<string>(),
  );
  const own = jatekosTerkepe();
  const isOwn = ({ country, code }: OpenMap) => (country ?? code) === own;
  const lost = maps().filter(({ code }) => !readable.has(code));
  const isMissed = !maps().some((map) => isOwn(map) && readable.has(map.code));
  const spared = lost.filter((map) => !isMissed || !isOwn(map));
  for (const { code } of spared) await mapClient.close(code);
  if (spared.length > 0) await adoptMaps(maps().filter((map) => !spared.includes(map)));
  if (!own || spared.length === lost.length) return spared.length > 0;
  if (isDismissed(own)) return false;
  showOffer(own, { cim: t('setup.downloadCountry', { country: countryName(own) }), szoveg: t('setup.damaged') });
  return true;
}
