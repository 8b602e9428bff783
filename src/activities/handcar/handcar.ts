import { CONFIG } from '../../foundation/config/config';
import { t } from '../../foundation/text/strings';
import { iconUrl } from '../../game/bag/inventory';
import { poiKey } from '../../game/chronicle/key';
import { weatherNow } from '../../map/weather/now';
import { helyKozel } from '../../places/near';
import { part } from '../../windows/part';
import type { DailyActivity } from '../daily/bar';
import { allapot, allomas } from './hajtany';

/** A wagon broke loose at each station: a hand-car can catch it. */
export const handcar: DailyActivity = {
  id: 'hajtany',
  at: (place) => allomas(place.type),
  icon: iconUrl('ercko'),
  enter: 'handcar.enter',
  remoteAsk: () => 'handcar.remoteAsk',
  hindrance(place) {
    const status = allapot(poiKey(place));
    if (status.allapot === 'kesz') return t('handcar.done');
    if (status.allapot === 'zarva') return t('handcar.closed', { n: status.perc });
    if (weatherNow().conditions.thunder) return t('handcar.storm');
    return CONFIG.handcar.csakKozelrol && !helyKozel(place) ? t('handcar.goThere') : undefined;
  },
  screen: part(async () => (await import('./racing')).handcarScreen),
};
