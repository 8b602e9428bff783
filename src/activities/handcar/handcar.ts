import { CONFIG } from '../../foundation/config/config';
import { iconUrl } from '../../game/bag/inventory';
import { lazyPart } from '../../windows/part';
import { outdoorWork } from '../daily/outdoors';
import { allapot, allomas } from './hajtany';

/** At each station a wagon has broken loose, and the player can catch it with a hand-car. */
export const handcar = outdoorWork({
  id: 'hajtany',
  name: 'handcar',
  icon: iconUrl('ercko'),
  isWorkplace: allomas,
  allapot,
  closed: 'handcar.closed',
  csakKozelrol: () => CONFIG.handcar.csakKozelrol,
  screen: lazyPart(async () => (await import('./racing')).handcarScreen),
});
