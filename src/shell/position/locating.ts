import { CONFIG } from '../../foundation/config/config';
import { button, element } from '../../foundation/page/element';
import { inheritFocus } from '../../foundation/page/focus';
import { t } from '../../foundation/text/strings';
import { picture } from '../../windows/pictures';
import './locating.css';

let screen: HTMLElement | undefined;
let locateTimer: ReturnType<typeof setTimeout> | undefined;

/** Shows or hides the screen for a running search. The screen closes by itself after a while; the search goes on. */
export function showLocating(on: boolean): void {
  clearTimeout(locateTimer);
  screen?.remove();
  if (!on) return;
  screen = build();
  document.body.append(screen);
  inheritFocus(screen.querySelector('button'));
  locateTimer = setTimeout(() => showLocating(false), CONFIG.geolocation.screenTimeoutMs);
}

function build(): HTMLElement {
  const skip = button(t('locating.skip'), () => showLocating(false), { id: 'locating-skip' });
  const sheet = element(
    'div',
    { class: 'window-sheet' },
    element('div', { class: 'locating-compass' }, picture('ui/iranytu-tok.webp'), picture('ui/iranytu.webp')),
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
