/*
 * Describes field reaping to the daily outdoor work. The screen is imported on demand, so the
 * reaping code and its stage stay out of this module's static imports.
 */
import { CONFIG } from '../../foundation/config/config';
import { iconUrl } from '../../game/bag/inventory';
import { lazyPart } from '../../windows/part';
import { outdoorWork } from '../daily/outdoors';
import { allapot, mezo } from './aratas';

/** Farmland has a field to reap. */
export const harvest = outdoorWork({
  id: 'aratas',
  name: 'harvest',
  icon: iconUrl('buza'),
  isWorkplace: mezo,
  allapot,
  csakKozelrol: () => CONFIG.harvest.csakKozelrol,
  screen: lazyPart(async () => (await import('./reaping')).harvestScreen),
});
