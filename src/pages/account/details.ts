import { isLoggedIn } from '../../foundation/client/auth';
import { CONFIG } from '../../foundation/config/config';
import { listen } from '../../foundation/events';
import { element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { type Field, field, type TextField, textField } from '../../windows/form/form';
import { privacyUrl, termsUrl, textWithLinks } from '../../windows/links';
import { createWindow } from '../../windows/window';
import { flag } from '../menu/flag';
import './account.css';

export const registerWindow = createWindow('register-popup');

/** A field for a player name, which counts the characters. */
export function nameField(label: string, value: string): TextField {
  const { nameMax } = CONFIG.profile;
  const made = textField(
    'name',
    label,
    { autocomplete: 'nickname', autocapitalize: 'words', maxlength: nameMax },
    value,
  );
  const counter = element('p', { class: 'counter' });
  const count = () =>
    (counter.textContent = t('profile.nameCount', { n: [...made.control.value.trim()].length, max: nameMax }));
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

const EMPTY = { email: '', name: '', consent: false };

/** What the player has typed into the form, kept for its next opening; never the passwords. */
export const draft = { ...EMPTY };

/** Clears the draft, since the next person who signs up here may be somebody else. */
export const forgetDraft = (): void => void Object.assign(draft, EMPTY);

listen('kestrine:auth', () => isLoggedIn() && forgetDraft());

function consentField(): Field & { control: HTMLInputElement } {
  const box = element('input', { attributes: { type: 'checkbox', name: 'consent' } });
  box.checked = draft.consent;
  box.addEventListener('change', () => (draft.consent = box.checked));
  const text = element('span');
  textWithLinks(text, 'reg.consent', {
    terms: ['reg.termsLink', termsUrl()],
    link: ['reg.consentLink', privacyUrl()],
  });
  return field('consent', box, element('label', { class: 'consent' }, box, text));
}

/** What everybody chooses for a new account, however they sign in. */
export function accountDetails(suggestedName: string) {
  const name = nameField(t('reg.name'), suggestedName);
  const language = languageField();
  const consent = consentField();
  return {
    name,
    language,
    consent,
    values: () => ({
      name: name.control.value.trim(),
      lang: language.chosen(),
      consent: consent.control.checked,
      terms: CONFIG.legal.termsVersion,
    }),
  };
}
