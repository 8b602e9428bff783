import { CONFIG } from '../../foundation/config/config';
import type { PlaceType, PlaceTypeRow } from '../../foundation/config/config.placetypes';
import { button, type Child, element } from '../../foundation/page/element';
import { loadImage } from '../../foundation/page/loading';
import { t } from '../../foundation/text/strings';
import { artIcon } from '../../windows/pictures';
import { keepingFocus } from '../../windows/window';
import { distanceLabel } from './far';

/** The picture of a kind of place. */
export function poiCoverUrl(type: string): string {
  const { coverDir, coverExt, fallbackCover, types } = CONFIG.poi;
  const row: PlaceTypeRow | undefined = types[type as PlaceType];
  return coverDir + (row?.icon ? row.icon.replace(/\.png$/, coverExt) : fallbackCover);
}

/** The picture above a place's story. On its lower edge stand `left` and, to the right, `right` and the distance. */
export function cover(url: string, alt: string, left: readonly Child[] = [], right?: Child): HTMLElement {
  const img = element('img', { id: 'poi-cover-img', attributes: { alt } });
  const figure = element(
    'figure',
    { id: 'poi-cover' },
    img,
    element('figcaption', {}, element('span', {}, ...left), element('span', { class: 'far' }, right, distanceLabel)),
  );
  loadImage(img, url, figure);
  return figure;
}

/** A line that says what the place gives, or a button that gives it. */
export const rewardBar = (icon: string, id: string, ...content: Child[]): HTMLElement =>
  element('div', { id, class: 'poi-reward' }, artIcon(icon, 'poi-reward-ico'), ...content);

/**
 * Replaces the host's content unless the new content looks the same: a button must not vanish under the player's thumb.
 */
export function refill(host: HTMLElement, ...children: Child[]): void {
  const next = element('div', {}, ...children);
  const isSame =
    next.childNodes.length === host.childNodes.length &&
    [...next.childNodes].every((node, i) => node.isEqualNode(host.childNodes[i] ?? null));
  if (!isSame) keepingFocus(host, () => host.replaceChildren(...next.childNodes));
}

/** The button to leave a screen that has no other button. */
export const leaveButton = (close: () => void): HTMLElement =>
  element('div', { class: 'buttons' }, button(t('quest.back'), close, { id: 'poi-leave' }));
