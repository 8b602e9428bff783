import { deleteAccount, vanJelszo } from '../../../foundation/client/accounts';
import { currentUser } from '../../../foundation/client/auth';
import { listen } from '../../../foundation/events';
import { element } from '../../../foundation/page/element';
import { t } from '../../../foundation/text/strings';
import { removeGame } from '../../../sync/wipe';
import { showNotice } from '../../../windows/notice/notice';
import * as applelogin from '../providers/applelogin';
import * as googlelogin from '../providers/googlelogin';
import { currentPasswordField } from './access';
import { type AccountEditor, accountEditor } from './editor';

type Deletion = { appleRevoked: unknown };

const TITLE = { title: 'account.deleteTitle', submit: 'account.deleteYes' } as const;

/** Asks for the password, or a provider's sign-in, and deletes the account. No further question follows. */
export function showAccountDelete(): void {
  const user = currentUser()?.id ?? '';
  const done = (result: Deletion) => finishDeletion(user, result);
  if (vanJelszo()) {
    accountEditor({
      ...TITLE,
      intro: ['account.deleteWhat'],
      fields: { password: currentPasswordField('password') },
      check: ({ password }) => (password ? {} : { password: t('account.deletePassEmpty') }),
      send: ({ password }) => deleteAccount(password),
      done,
    });
    return;
  }
  const { google, apple } = currentUser() ?? {};
  const byApple = apple === true && applelogin.elerheto();
  const byGoogle = !byApple || google === true;
  const editor = accountEditor({
    ...TITLE,
    intro: ['account.deleteWhat', byGoogle ? 'account.deleteGoogle' : 'account.deleteApple'],
    fields: {},
    check: () => ({}),
    send: () => deleteAccount(''),
    done,
  });
  offerProviders(editor, byGoogle, byApple);
}

/** Puts the providers' buttons in place of the form's main button. */
function offerProviders({ form, opening, finish }: AccountEditor<Deletion>, byGoogle: boolean, byApple: boolean): void {
  const { signal } = opening;
  form.submit.hidden = true;

  async function place(put: (hely: HTMLElement) => Promise<boolean>): Promise<void> {
    const hely = element('div', { class: 'provider-place' });
    form.submit.before(hely);
    if (!(await put(hely))) hely.remove();
  }
  const prove = (...proof: Parameters<typeof deleteAccount>) =>
    void form.runBusy(() => {
      form.say();
      return finish(deleteAccount(...proof));
    });

  if (byGoogle) {
    void place((hely) =>
      googlelogin.gomb(hely, {
        felirat: t('auth.google'),
        onToken: (token) => prove('', token),
        onHiba: () => form.say(t('auth.googleErr')),
        signal,
      }),
    );
  }
  if (byApple) {
    void place((hely) =>
      applelogin.gomb(hely, {
        felirat: t('auth.apple'),
        onJegy: (ticket) => prove('', '', ticket),
        onHiba: () => form.say(t('auth.appleErr')),
        signal,
      }),
    );
  }
}

// The answer to the deletion got lost, and with it whether Apple was told: for an Apple account, assume that it wasn't.
listen('kestrine:deleted', ({ id, apple }) => finishDeletion(id, { appleRevoked: apple !== true }));

function finishDeletion(user: string, { appleRevoked }: Deletion): void {
  removeGame(user);
  showNotice({
    icon: 'fail',
    kind: 'bad',
    title: t('account.deleteDone'),
    lines: [t('account.deleteDoneText'), appleRevoked === false ? t('account.deleteAppleManual') : ''],
  });
}
