import type { AuthFailure, AuthResult } from '../../../foundation/client/accounts';
import { element } from '../../../foundation/page/element';
import { t, type TextKey } from '../../../foundation/text/strings';
import { createForm, type GameForm, type TextField } from '../../../windows/form/form';
import type { FormProblems } from '../../../windows/form/validate';
import { createWindow, type Opening } from '../../../windows/window';
import { closeOnSignOut } from '../../page';

const MESSAGES = new Map<string, TextKey>([
  ['network', 'auth.errNetwork'],
  ['no_server', 'account.errOffline'],
  ['not_logged_in', 'account.errOffline'],
  ['wrong_password', 'account.errWrongPass'],
  ['google_required', 'account.errGoogle'],
  ['apple_required', 'account.errApple'],
  ['already_exists', 'account.errEmailTaken'],
  ['too_many_attempts', 'auth.errMany'],
  ['too_many_mails', 'auth.errMails'],
]);

export const accountError = ({ code }: Pick<AuthFailure, 'code'>): string => t(MESSAGES.get(code) ?? 'auth.errOther');

/** What one use of the account window asks for and does. */
export interface AccountEditorRole<Name extends string, Extras extends object> {
  title: TextKey;
  intro?: TextKey[];
  /** The fields by name. `check` and `send` get their values under the same names. */
  fields: Record<Name, TextField>;
  submit?: TextKey;
  check: (values: Record<Name, string>) => FormProblems;
  send: (values: Record<Name, string>) => Promise<AuthResult<Extras>>;
  /** Runs also when the player has closed the window meanwhile. */
  done: (result: Extras) => void;
}

export interface AccountEditor<Extras extends object> {
  form: GameForm;
  opening: Opening;
  /** Waits for the answer to a request, and closes the window or tells what is wrong. */
  finish: (request: Promise<AuthResult<Extras>>) => Promise<void>;
}

const accountWindow = createWindow('account-popup');

export function accountEditor<Name extends string, Extras extends object>(
  role: AccountEditorRole<Name, Extras>,
): AccountEditor<Extras> {
  const fields = Object.entries<TextField>(role.fields);
  const values = () =>
    Object.fromEntries(fields.map(([name, { control }]) => [name, control.value])) as Record<Name, string>;

  async function finish(request: Promise<AuthResult<Extras>>): Promise<void> {
    const result = await request;
    if (result.ok) {
      opening.close();
      role.done(result);
    } else if (!form.showProblems(result.fields ?? {})) form.say(accountError(result));
  }

  const form = createForm({
    content: [...(role.intro ?? []).map((key) => element('p', {}, t(key))), ...fields.map(([, field]) => field)],
    submit: t(role.submit ?? 'profile.save'),
    busyLabel: t('profile.saving'),
    cancel: () => opening.close(),
    async send() {
      const entered = values();
      if (!form.showProblems(role.check(entered))) await finish(role.send(entered));
    },
  });
  form.cancel.textContent = t('quest.back');
  const opening = accountWindow.open({
    title: t(role.title),
    content: [form.element],
    focus: fields[0]?.[1].control ?? form.cancel,
  });
  closeOnSignOut(opening);
  return { form, opening, finish };
}
