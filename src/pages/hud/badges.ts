import { element } from '../../foundation/page/element';
import { keepGesturesFromMap } from '../../windows/window';
import './badges.css';

const row = element('div', { id: 'hud-badges' });
keepGesturesFromMap(row);

/** Adds a badge, such as that of a mission or of unread messages, to the row under the menu's button. */
export function addBadge(badge: HTMLElement): void {
  row.append(badge);
  document.body.append(row);
}
