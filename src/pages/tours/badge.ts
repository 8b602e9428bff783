import { button, element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { picture } from '../../windows/pictures';
import { addBadge } from '../hud/badges';
import { showTour } from './boot';
import { playersTour } from './route';
import { turaHossz } from './words';

const progress = element('span', { id: 'tour-progress' });
const badge = button([picture('poi/tour.png'), progress], showTour, { id: 'tour-badge' });

/** Shows how far the taken tour has come. */
export function paintTourBadge(): void {
  const taken = playersTour();
  badge.hidden = !taken;
  if (!taken) return;
  progress.textContent = `${taken.got}/${taken.cps.length}`;
  badge.title = `${t('poi.tour')} · ${turaHossz(taken.len)}`;
  badge.ariaLabel = `${badge.title} · ${progress.textContent}`;
}

export const wireTourBadge = (): void => addBadge(badge);
