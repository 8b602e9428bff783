import { element } from '../../foundation/page/element';
import { keepFromMap } from '../../windows/window';
import './badges.css';

const row = element('div', { id: 'hud-badges' });
keepFromMap(row);

/** Puts a badge of what the player is about, or what waits, into the row under the menu's button. */
export function addBadge(badge: HTMLElement): void {
  row.append(badge);
  document.body.append(row);
}
