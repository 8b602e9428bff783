import { CONFIG } from '../../foundation/config/config';
import { iconUrl } from '../../game/bag/inventory';
import { lazyPart } from '../../windows/part';
import { outdoorWork } from '../daily/outdoors';
import { allapot, erdo } from './favagas';

/** Forests have a tree to fell. */
export const woodcutting = outdoorWork({
  id: 'favagas',
  name: 'wood',
  icon: iconUrl('tuzifa'),
  isWorkplace: erdo,
  allapot,
  closed: 'wood.closed',
  csakKozelrol: () => CONFIG.woodcut.csakKozelrol,
  screen: lazyPart(async () => (await import('./felling')).woodcutScreen),
});
