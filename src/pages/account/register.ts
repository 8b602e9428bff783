import { type AuthFailure, register } from '../../foundation/client/accounts';
import { enabled } from '../../foundation/client/api';
import { CONFIG } from '../../foundation/config/config';
import { element } from '../../foundation/page/element';
import { t, type TextKey } from '../../foundation/text/strings';
import { createForm, type Field, field, passwordField, textField } from '../../windows/form/form';
import { registerProblems } from '../../windows/form/validate';
import { privacyUrl, termsUrl, textWithLinks } from '../../windows/links';
import { showNotice } from '../../windows/notice/notice';
import { createWindow } from '../../windows/window';
import { flag } from '../menu/flag';
import { securityQuestion } from './question';
import { udvozol } from './welcome';
import './account.css';

const MESSAGES = new Map<string, TextKey>([
  ['network', 'auth.errNetwork'],
  ['no_server', 'reg.noServer'],
  ['already_exists', 'reg.errTaken'],
  ['too_many_attempts', 'auth.errMany'],
  ['too_many_registrations', 'reg.errManyRegs'],
]);

export const registerError = ({ code }: Pick<AuthFailure, 'code'>): string => t(MESSAGES.get(code) ?? 'auth.errOther');

const registerWindow = createWindow('register-popup');
/** What the player left in the form; the passwords never stay. */
const draft = { email: '', name: '', consent: false };

function nameField(): Field & { control: HTMLInputElement } {
  const { nameMax } = CONFIG.profile;
  const made = textField('name', t('reg.name'), { autocomplete: 'nickname', maxlength: nameMax }, draft.name);
  const counter = element('p', { class: 'counter' });
  const count = () => (counter.textContent = `${made.control.value.trim().length} / ${nameMax}`);
  made.control.addEventListener('input', count);
  count();
  made.control.after(counter);
  return made;
}

function languageField(): Field & { chosen(): string } {
  const options = CONFIG.i18n.locales.map((code) => {
    const radio = element('input', { attributes: { type: 'radio', name: 'lang', value: code } });
    return {
      radio,
      label: element('label', { attributes: { lang: code } }, radio, flag(code), CONFIG.i18n.names[code]),
    };
  });
  const group = element(
    'fieldset',
    { class: 'languages' },
    element('legend', {}, t('reg.lang')),
    ...options.map(({ label }) => label),
  );
  const [first] = options;
  return {
    ...field('lang', first?.radio ?? group, group, element('p', { class: 'hint' }, t('reg.langHint'))),
    chosen: () => options.find(({ radio }) => radio.checked)?.radio.value ?? '',
  };
}

function consentField(): Field & { control: HTMLInputElement } {
  const box = element('input', { attributes: { type: 'checkbox', name: 'consent' } });
  box.checked = draft.consent;
  const text = element('span');
  textWithLinks(text, 'reg.consent', {
    terms: ['reg.termsLink', termsUrl()],
    link: ['reg.consentLink', privacyUrl()],
  });
  return field('consent', box, element('label', { class: 'consent' }, box, text));
}

/** Opens the form for a new account; `signIn` is where a player goes who must confirm the address first. */
export function openRegister(signIn: (email: string) => void): void {
  if (!enabled()) {
    registerWindow.open({ title: t('auth.registerTitle'), content: [element('p', {}, t('reg.noServer'))] });
    return;
  }
  const email = textField(
    'email',
    t('auth.email'),
    { type: 'email', autocomplete: 'email', autocapitalize: 'none', spellcheck: 'false', maxlength: 190 },
    draft.email,
  );
  const name = nameField();
  const password = passwordField('password', t('reg.pass'), 'new-password');
  const repeat = passwordField('password2', t('reg.pass2'), 'new-password');
  const language = languageField();
  const question = securityQuestion();
  const consent = consentField();

  async function send(): Promise<void> {
    const values = {
      email: email.control.value.trim(),
      name: name.control.value.trim(),
      pass: password.control.value,
      pass2: repeat.control.value,
      lang: language.chosen(),
      consent: consent.control.checked,
    };
    if (form.paint(registerProblems(values, CONFIG.profile, t))) return;
    const captcha = await question.answer();
    if (captcha === 'missing') return;

    const { termsVersion: terms } = CONFIG.legal;
    const result = await register({ ...values, password: values.pass, terms, captcha });
    if (result.ok) {
      opening.close();
      if (result.verifyRequired) tellToConfirm(values.email, signIn);
      else udvozol(values.name);
      return;
    }
    if (result.code === 'captcha_failed') {
      await question.refused(result.reason);
      return;
    }
    // Its token may be used up.
    if (captcha) void question.renew();
    if (!form.paint(result.fields ?? {})) form.say(registerError(result));
  }

  const form = createForm({
    content: [email, name, password, repeat, language, question.field, consent],
    submit: t('reg.submit'),
    cancel: () => opening.close(),
    send,
  });
  form.element.addEventListener('input', () => {
    Object.assign(draft, { email: email.control.value, name: name.control.value, consent: consent.control.checked });
  });
  const opening = registerWindow.open({
    title: t('auth.registerTitle'),
    content: [form.element],
    focus: email.control,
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
