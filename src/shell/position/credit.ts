import { button } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { openPage } from '../../pages/opener';
import { isArriving, nyugodtAblak } from '../../windows/calm';
import './credit.css';

const SHOWN_MS = 5000;
const FADE_MS = 700;
const CHECK_MS = 250;

const canBeRead = (): boolean => document.visibilityState === 'visible' && nyugodtAblak() && !isArriving();

/** Shows the map's credit until the player has had time to read it; later, the menu leads to the credits. */
export function wireMapCredit(): void {
  const credit = button('© OpenStreetMap', () => openPage('showCredits'), {
    id: 'map-credit',
    attributes: { title: t('credits.title') },
  });
  document.body.append(credit);
  let left = SHOWN_MS;
  const watch = setInterval(() => {
    if (canBeRead()) left -= CHECK_MS;
    if (left > 0) return;
    clearInterval(watch);
    credit.classList.add('faded');
    setTimeout(() => credit.remove(), FADE_MS);
  }, CHECK_MS);
}
