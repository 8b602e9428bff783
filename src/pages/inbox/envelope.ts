import { isLoggedIn } from '../../foundation/client/auth';
import { listen } from '../../foundation/events';
import { button } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { unreadCount } from '../../game/inbox/messages';
import { artIcon } from '../../windows/pictures';
import { addBadge } from '../hud/badges';
import { openPage } from '../opener';
import './envelope.css';

/** Adds an envelope to the badges. It shows while the player has unread messages. */
export function wireMailFlag(): void {
  const envelope = button(artIcon('envelope'), () => openPage('showMessages'), {
    id: 'mail-flag',
    attributes: { title: t('msg.title') },
  });
  addBadge(envelope);

  function paintMsgBadge(): void {
    envelope.hidden = unreadCount() === 0 || !isLoggedIn();
  }
  listen('kestrine:messages', paintMsgBadge);
  listen('kestrine:auth', paintMsgBadge);
  paintMsgBadge();
}
