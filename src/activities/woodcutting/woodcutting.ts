import { CONFIG } from '../../foundation/config/config';
import { t } from '../../foundation/text/strings';
import { iconUrl } from '../../game/bag/inventory';
import { poiKey } from '../../game/chronicle/key';
import { weatherNow } from '../../map/weather/now';
import { helyKozel } from '../../places/near';
import { part } from '../../windows/part';
import type { DailyActivity } from '../daily/bar';
import { allapot, erdo } from './favagas';

/** Forests have a tree to fell. */
export const woodcutting: DailyActivity = {
  id: 'favagas',
  at: (place) => erdo(place.type),
  icon: iconUrl('tuzifa'),
  enter: 'wood.enter',
  remoteAsk: () => 'wood.remoteAsk',
  hindrance(place) {
    const status = allapot(poiKey(place));
    if (status.allapot === 'kesz') return t('wood.done');
    if (status.allapot === 'zarva') return t('wood.closed', { n: status.perc });
    if (weatherNow().conditions.thunder) return t('wood.storm');
    return CONFIG.woodcut.csakKozelrol && !helyKozel(place) ? t('wood.goThere') : undefined;
  },
  screen: part(async () => (await import('./felling')).woodcutScreen),
};
