import { CONFIG } from '../../foundation/config/config';
import { element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import './locating.css';

let screen: HTMLElement | undefined;
let locateTimer: ReturnType<typeof setTimeout> | undefined;

/** Shows that the game looks for the player, for a while at most. Hiding it doesn't end the search. */
export function showLocating(on: boolean): void {
  clearTimeout(locateTimer);
  screen?.remove();
  if (!on) return;
  screen = build();
  document.body.append(screen);
  locateTimer = setTimeout(() => showLocating(false), CONFIG.geolocation.screenTimeoutMs);
}

function build(): HTMLElement {
  const skip = element(
    'button',
    { id: 'locating-skip', attributes: { type: 'button' }, on: { click: () => showLocating(false) } },
    t('locating.skip'),
  );
  const sheet = element(
    'div',
    { class: 'window-sheet' },
    element(
      'div',
      { class: 'locating-compass' },
      element('img', { attributes: { src: 'icons/ui/iranytu-tok.webp', alt: '' } }),
      element('img', { attributes: { src: 'icons/ui/iranytu.webp', alt: '' } }),
    ),
    element('h2', { class: 'window-title' }, t('locating.title')),
    element('p', {}, t('locating.hint')),
    element('div', { class: 'buttons' }, skip),
  );
  return element(
    'div',
    { id: 'locating', attributes: { role: 'status' } },
    element('div', { class: 'menu-card' }, sheet),
  );
}
