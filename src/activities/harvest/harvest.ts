import { CONFIG } from '../../foundation/config/config';
import { t } from '../../foundation/text/strings';
import { iconUrl } from '../../game/bag/inventory';
import { poiKey } from '../../game/chronicle/key';
import { weatherNow } from '../../map/weather/now';
import { helyKozel } from '../../places/near';
import { part } from '../../windows/part';
import type { DailyActivity } from '../daily/bar';
import { allapot, mezo } from './aratas';

/** Farmland has a field to reap. */
export const harvest: DailyActivity = {
  id: 'aratas',
  at: (place) => mezo(place.type),
  icon: iconUrl('buza'),
  enter: 'harvest.enter',
  remoteAsk: () => 'harvest.remoteAsk',
  hindrance(place) {
    if (allapot(poiKey(place)).allapot === 'kesz') return t('harvest.done');
    if (weatherNow().conditions.thunder) return t('harvest.storm');
    return CONFIG.harvest.csakKozelrol && !helyKozel(place) ? t('harvest.goThere') : undefined;
  },
  screen: part(async () => (await import('./reaping')).harvestScreen),
};
