import { CONFIG } from '../../foundation/config/config';
import { iconUrl } from '../../game/bag/inventory';
import { part } from '../../windows/part';
import { outdoors } from '../daily/outdoors';
import { allapot, mezo } from './aratas';

/** Farmland has a field to reap. */
export const harvest = outdoors({
  id: 'aratas',
  name: 'harvest',
  icon: iconUrl('buza'),
  at: mezo,
  allapot,
  csakKozelrol: () => CONFIG.harvest.csakKozelrol,
  screen: part(async () => (await import('./reaping')).harvestScreen),
});
