import { type AuthFailure, rename } from '../../../foundation/client/accounts';
import { isLoggedIn } from '../../../foundation/client/auth';
import { t, type TextKey } from '../../../foundation/text/strings';
import { cleanName, nameRange } from '../../../game/player/name';
import { player } from '../../../game/player/player';
import { createForm } from '../../../windows/form/form';
import { createWindow } from '../../../windows/window';
import { closeOnSignOut } from '../../page';
import { nameField } from '../details';
import { adoptAccountName, takeName } from '../welcome';

const MESSAGES = new Map<string, TextKey>([
  ['network', 'auth.errNetwork'],
  ['no_server', 'profile.nameOffline'],
  ['not_logged_in', 'profile.nameOffline'],
  ['already_exists', 'profile.nameTaken'],
  ['too_many_attempts', 'auth.errForgotTooMany'],
]);

export const renameError = ({ code }: Pick<AuthFailure, 'code'>): string => t(MESSAGES.get(code) ?? 'auth.errOther');

const nameWindow = createWindow('name-popup');

export function showNameEditor(): void {
  const range = nameRange();
  const field = nameField(t(isLoggedIn() ? 'profile.nameHintAccount' : 'profile.nameHint', range), player.name);

  async function send(): Promise<void> {
    const name = cleanName(field.control.value);
    if (name === null) {
      form.showProblems({ name: t('profile.nameShort', range) });
      return;
    }
    if (isLoggedIn() && name !== player.name) {
      // Only the server knows which names are free, and how it writes them.
      const result = await rename(name);
      if (!result.ok) {
        if (!form.showProblems(result.fields ?? {})) form.say(renameError(result));
        return;
      }
      adoptAccountName();
    } else takeName(name);
    opening.close();
  }

  const form = createForm({
    content: [field],
    submit: t('profile.save'),
    busyLabel: t('profile.saving'),
    cancel: () => opening.close(),
    send,
  });
  form.cancel.textContent = t('quest.back');
  const opening = nameWindow.open({
    title: t('profile.nameTitle'),
    content: [form.element],
    focus: field.control,
  });
  closeOnSignOut(opening);
  field.control.select();
}
