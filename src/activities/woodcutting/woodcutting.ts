import { CONFIG } from '../../foundation/config/config';
import { iconUrl } from '../../game/bag/inventory';
import { part } from '../../windows/part';
import { outdoors } from '../daily/outdoors';
import { allapot, erdo } from './favagas';

/** Forests have a tree to fell. */
export const woodcutting = outdoors({
  id: 'favagas',
  name: 'wood',
  icon: iconUrl('tuzifa'),
  at: erdo,
  allapot,
  closed: 'wood.closed',
  csakKozelrol: () => CONFIG.woodcut.csakKozelrol,
  screen: part(async () => (await import('./felling')).woodcutScreen),
});
