import { countryName } from '../foundation/config/helpers';
import { t } from '../foundation/text/strings';
import { isOfferLoading, showOffer } from './offer';
import { adoptMaps, mapClient, maps, type OpenMap } from './openmaps';
import { jatekosTerkepe } from './updates';

/**
 * Looks for open maps whose files can't be read any more, and returns whether there are any. The player's own map is
 * offered for download again and stays open, since empty tiles would otherwise replace the drawn ones. The other maps
 * are closed.
 */
export async function mendMaps(): Promise<boolean> {
  // The lost map may be on its way already: the player needs neither another offer nor an error message.
  if (isOfferLoading()) return true;
  // If no map can be opened at all, for whatever reason, a new download may help.
  const readable = await mapClient.open().then(
    (opened) => opened.maps.map(({ code }) => code),
    (): string[] => [],
  );
  const own = jatekosTerkepe();
  const isOwn = ({ country, code }: OpenMap) => (country ?? code) === own;
  const lost = maps().filter(({ code }) => !readable.includes(code));
  const isServed = maps().some((map) => isOwn(map) && !lost.includes(map));
  const needless = lost.filter((map) => isServed || !isOwn(map));
  for (const { code } of needless) await mapClient.close(code);
  if (needless.length > 0) await adoptMaps(maps().filter((map) => !needless.includes(map)));
  if (own && needless.length < lost.length) {
    showOffer(own, {
      cim: t('setup.downloadCountry', { country: countryName(own) }),
      szoveg: t('setup.damaged'),
      elutasit: () => {},
    });
  }
  return lost.length > 0;
}
