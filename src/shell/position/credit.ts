import { element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { showCredits } from '../../pages/menu/credits';
import './credit.css';

const SHOWN_MS = 5000;
const FADE_MS = 700;

/** Names the makers of the map for a while; the menu leads to the credits later. */
export function wireMapCredit(): void {
  const credit = element(
    'button',
    { id: 'map-credit', attributes: { type: 'button', title: t('credits.title') }, on: { click: showCredits } },
    '© OpenStreetMap',
  );
  document.body.append(credit);
  setTimeout(() => credit.classList.add('faded'), SHOWN_MS);
  setTimeout(() => credit.remove(), SHOWN_MS + FADE_MS);
}
