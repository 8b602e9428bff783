import { isLoggedIn } from '../../foundation/client/auth';
import { CONFIG } from '../../foundation/config/config';
import { element } from '../../foundation/page/element';
import { pager } from '../../foundation/page/paging';
import { t } from '../../foundation/text/strings';
import { shortDate } from '../../game/chronicle/queries';
import { earlier, type InboxRow, list, markAllRead, messageText } from '../../game/inbox/messages';
import { mapButton, showPage } from '../page';
import './inbox.css';

const letter = (row: InboxRow): HTMLElement =>
  element(
    'li',
    { class: `${row.kind} ${row.read ? '' : 'unread'}`.trim() },
    element('time', {}, shortDate(row.at)),
    element('p', {}, messageText(row)),
    mapButton(row),
  );

/** Shows the player's messages. The unread ones stand out, and count as read from then on. */
export function showMessages(): void {
  const letters = element('div');
  pager<InboxRow>(letters, {
    rows: list(),
    page: CONFIG.messages.page,
    empty: t('msg.empty'),
    render: (rows, box) => box.append(element('ul', { class: 'letters' }, ...rows.map(letter))),
    ...(isLoggedIn() && { older: earlier }),
  });
  showPage(t('msg.title'), letters);
  markAllRead();
}
