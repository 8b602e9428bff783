import { CONFIG } from '../../foundation/config/config';
import { iconUrl } from '../../game/bag/inventory';
import { part } from '../../windows/part';
import { outdoors } from '../daily/outdoors';
import { allapot, allomas } from './hajtany';

/** A wagon broke loose at each station: a hand-car can catch it. */
export const handcar = outdoors({
  id: 'hajtany',
  name: 'handcar',
  icon: iconUrl('ercko'),
  at: allomas,
  allapot,
  closed: 'handcar.closed',
  csakKozelrol: () => CONFIG.handcar.csakKozelrol,
  screen: part(async () => (await import('./racing')).handcarScreen),
});
