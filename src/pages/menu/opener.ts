import { CONFIG } from '../../foundation/config/config';
import { button } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { artIcon } from '../../windows/pictures';
import { keepGesturesFromMap } from '../../windows/window';
import { openPage } from '../opener';
import './opener.css';

/** Puts the menu's button on the page. */
export function wireMenu(): void {
  if (!CONFIG.ui.menuButton) return;
  const opener = button(artIcon('menu'), () => openPage('openMenu'), {
    id: 'menu-button',
    attributes: { title: t('menu.title') },
  });
  keepGesturesFromMap(opener);
  document.body.append(opener);
}
