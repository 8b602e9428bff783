import { countryName } from '../foundation/config/helpers';
import { t } from '../foundation/text/strings';
import { offerLoads, showOffer } from './offer';
import { adoptMaps, mapClient, maps, type OpenMap } from './openmaps';
import { jatekosTerkepe } from './updates';

/**
 * Looks for open maps whose files can't be read any more, and says whether there are any. The player's own is offered
 * again; it stays open, or emptiness would be drawn over what is there. The game goes on without the others.
 */
export async function mendMaps(): Promise<boolean> {
  if (offerLoads()) return true;
  // Whatever keeps them all from opening, a new download may help.
  const readable = await mapClient.open().then(
    (opened) => opened.maps.map(({ code }) => code),
    (): string[] => [],
  );
  const own = jatekosTerkepe();
  const isOwn = ({ country, code }: OpenMap) => (country ?? code) === own;
  const lost = maps().filter(({ code }) => !readable.includes(code));
  const isMissed = lost.some(isOwn) && !maps().some((map) => isOwn(map) && !lost.includes(map));
  const spared = lost.filter((map) => !isMissed || !isOwn(map));
  for (const { code } of spared) await mapClient.close(code);
  if (spared.length > 0) await adoptMaps(maps().filter((map) => !spared.includes(map)));
  if (own && isMissed) {
    showOffer(own, {
      cim: t('setup.downloadCountry', { country: countryName(own) }),
      szoveg: t('setup.damaged'),
      elutasit: () => {},
    });
  }
  return lost.length > 0;
}
