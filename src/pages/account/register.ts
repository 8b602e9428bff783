import { type AuthFailure, register } from '../../foundation/client/accounts';
import { enabled } from '../../foundation/client/api';
import { CONFIG } from '../../foundation/config/config';
import { element } from '../../foundation/page/element';
import { t, type TextKey } from '../../foundation/text/strings';
import { createForm, emailField, passwordField } from '../../windows/form/form';
import { registerProblems } from '../../windows/form/validate';
import { showNotice } from '../../windows/notice/notice';
import { accountDetails, draft, forgetDraft, registerWindow } from './details';
import { kulsoSor } from './providers/kulsosor';
import { securityQuestion } from './question';
import { udvozol } from './welcome';

const MESSAGES = new Map<string, TextKey>([
  ['network', 'auth.errNetwork'],
  ['no_server', 'reg.noServer'],
  ['already_exists', 'reg.errTaken'],
  ['too_many_attempts', 'auth.errMany'],
  ['too_many_registrations', 'reg.errManyRegs'],
]);

export const registerError = ({ code }: Pick<AuthFailure, 'code'>): string => t(MESSAGES.get(code) ?? 'auth.errOther');

/** Opens the form for a new account. `signIn` opens the login window if the address must be confirmed first. */
export function openRegister(signIn: (email: string) => void): void {
  if (!enabled()) {
    registerWindow.open({ title: t('auth.registerTitle'), content: [element('p', {}, t('reg.noServer'))] });
    return;
  }
  const email = emailField(t('auth.email'), draft.email);
  const details = accountDetails(draft.name);
  const { name, language, consent } = details;
  const password = passwordField('password', t('reg.pass'), 'new-password');
  const repeat = passwordField('password2', t('reg.pass2'), 'new-password');
  const question = securityQuestion();

  async function send(): Promise<void> {
    const values = {
      ...details.values(),
      email: email.control.value.trim(),
      pass: password.control.value,
      pass2: repeat.control.value,
    };
    if (form.showProblems(registerProblems(values, CONFIG.profile, t))) return;
    const captcha = await question.answer();
    if (captcha === 'missing') return;

    const result = await register({ ...values, password: values.pass, captcha });
    if (result.ok) {
      opening.close();
      forgetDraft();
      if (result.verifyRequired) tellToConfirm(values.email, signIn);
      else udvozol(values.name);
      return;
    }
    if (result.code === 'captcha_failed') {
      await question.showRefusal(result.reason);
      return;
    }
    // The captcha's token may be used up.
    if (captcha) void question.renew();
    if (!form.showProblems(result.fields ?? {})) form.say(registerError(result));
  }

  const form = createForm({
    content: [email, name, password, repeat, language, question.field, consent],
    submit: t('reg.submit'),
    cancel: () => opening.close(),
    send,
  });
  form.element.addEventListener('input', () => {
    Object.assign(draft, { email: email.control.value, name: name.control.value });
  });
  const providers = element('div', { class: 'providers' });
  const opening = registerWindow.open({
    title: t('auth.registerTitle'),
    content: [providers, form.element],
    focus: email.control,
  });
  void kulsoSor(providers, {
    mod: 'signup',
    signal: opening.signal,
    runBusy: form.runBusy,
    bezar: opening.close,
  });
  void question.renew();
}

function tellToConfirm(email: string, signIn: (email: string) => void): void {
  showNotice({
    icon: 'win',
    title: t('reg.verifyTitle'),
    lines: [t('reg.verifySent', { email }), t('reg.verifyHint')],
    action: { label: t('auth.submit'), run: () => signIn(email) },
  });
}
