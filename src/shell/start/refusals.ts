import { CONFIG } from '../../foundation/config/config';
import { button, element } from '../../foundation/page/element';
import { NO_STRINGS, t } from '../../foundation/text/strings';
import { NOTICE_ART } from '../../windows/notice/notice';
import { artIcon } from '../../windows/pictures';
import { createGate } from './gate';
import { type Device, refusal, technicalLine } from './unsupported';

function refuse(title: string, text: string, technical = '', ...more: Node[]): void {
  createGate(
    'unsupported',
    element('div', { id: 'unsupported-art', class: 'gate-art' }, artIcon(NOTICE_ART.warning)),
    element('h1', { id: 'unsupported-title', class: 'window-title' }, title),
    element('p', { id: 'unsupported-text' }, text),
    element('p', { id: 'unsupported-tech', class: 'soft' }, technical),
    ...more,
  ).show();
}

/**
 * Says in two languages that the game's texts couldn't be loaded. The screen has a reload button, since an installed
 * game has no other.
 */
export function showNoStrings(): void {
  console.error('[kestrine] a szótár nem tölthető be:', CONFIG.i18n.dir);
  const reload = button('Reload · Újratöltés', () => location.reload(), { class: 'main-button' });
  refuse('', NO_STRINGS, '', element('div', { class: 'buttons' }, reload));
}

/** Says why this device can't play. */
export function showUnsupported(device: Device): void {
  const { check } = device;
  if (check.error) console.warn('[kestrine] indítás:', check.error);
  console.warn('[kestrine] képességek:', JSON.stringify(check));
  const { title, text, values } = refusal(device);
  // If the tile worker didn't answer, its code may be broken, rather than the browser too old.
  const again = check.hasStorage === undefined && button(t('err.reload'), () => startAnew(), { class: 'main-button' });
  refuse(t(title), t(text, values), technicalLine(device), element('div', { class: 'buttons' }, again));
}
