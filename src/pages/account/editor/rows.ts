import { currentUser, isLoggedIn } from '../../../foundation/client/auth';
import { button, type Child, element } from '../../../foundation/page/element';
import { t, type TextKey } from '../../../foundation/text/strings';
import { privacyUrl, textWithLink } from '../../../windows/links';
import { editIcon } from '../../../windows/pictures';
import { section } from '../../page';
import { showEmailEditor, showPasswordEditor } from './access';
import { showAccountDelete } from './deletion';
import './rows.css';

const row = (id: string, label: TextKey, value: Node | string, edit: () => void) =>
  button([element('span', {}, t(label)), element('span', {}, value), editIcon()], edit, { id, class: 'account-row' });

/** The account's address and password with their editors, for the profile page. `paint` shows a changed address. */
export function accountBlock(): { block: Child; paint: () => void } {
  const address = element('span');
  const paint = () => (address.textContent = currentUser()?.email ?? '');
  paint();
  const block =
    isLoggedIn() &&
    section(
      'account.title',
      row('account-email', 'auth.email', address, showEmailEditor),
      // The game doesn't know the password: the dots only lead to its editor.
      row('account-pass', 'auth.password', '••••••••', showPasswordEditor),
    );
  return { block, paint };
}

/** The deletion of the account, for the settings. */
export function deleteAccountSection(): Child {
  if (!isLoggedIn()) return false;
  const hint = element('p', { class: 'hint' });
  textWithLink(hint, 'account.deleteHint', 'account.privacyLink', privacyUrl());
  return section(
    'account.title',
    element(
      'div',
      { class: 'buttons' },
      button(t('account.delete'), showAccountDelete, { id: 'account-delete', class: 'danger' }),
    ),
    hint,
  );
}
