import { captcha, type Registration } from '../../foundation/client/accounts';
import type { CaptchaQuestion } from '../../foundation/client/wire';
import { element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { type Field, field, textButton } from '../../windows/form/form';

const REFUSALS = new Map([
  ['wrong', 'reg.captchaWrong'],
  ['missing', 'reg.captchaEmpty'],
] as const);

export interface SecurityQuestion {
  field: Field;
  /** Fetches a new question: each is good for one attempt. */
  renew: () => Promise<void>;
  /** The answer to send, undefined if the server asks for none, or "missing" once the player was told what to do. */
  answer: () => Promise<Registration['captcha'] | 'missing'>;
  /** Says why the answer was refused, beside a new question. */
  showRefusal: (reason?: string) => Promise<void>;
}

/** The server's sum, which keeps machines from opening accounts. */
export function securityQuestion(): SecurityQuestion {
  const sum = element('output', { id: 'captcha-sum', class: 'sum' });
  const input = element('input', {
    attributes: {
      name: 'sum',
      inputmode: 'numeric',
      autocomplete: 'off',
      maxlength: 4,
      'aria-labelledby': 'captcha-label captcha-sum',
    },
  });
  input.addEventListener('input', () => (input.value = input.value.replace(/\D/g, '')));
  const another = textButton(t('reg.captchaNew'), () => {
    if (loading) return;
    captchaField.say();
    void renew();
  });
  const captchaField = field(
    'captcha',
    input,
    element('p', { id: 'captcha-label', class: 'label' }, t('reg.captcha')),
    element('div', { class: 'question' }, sum, input, another),
  );
  captchaField.row.hidden = true;

  let held: CaptchaQuestion | null = null;
  let loading: Promise<void> | undefined;

  const ask = (a: number | string, b: number | string) => (sum.textContent = t('reg.captchaQ', { a, b }));

  async function load(): Promise<void> {
    const question = await captcha();
    held = question;
    input.disabled = false;
    captchaField.row.hidden = question?.enabled === false;
    if (question) ask(question.a, question.b);
    else {
      sum.textContent = '? + ?';
      captchaField.say(t('reg.captchaLoad'));
    }
  }

  function renew(): Promise<void> {
    // An answer to the old question must not be sent with the new one's token.
    held = null;
    input.value = '';
    input.disabled = true;
    ask('…', '…');
    const mine = load().finally(() => {
      if (loading === mine) loading = undefined;
    });
    loading = mine;
    return mine;
  }

  return {
    field: captchaField,
    renew,
    async answer() {
      await loading;
      if (held?.enabled === false) return undefined;
      if (!held) {
        captchaField.say(t('reg.captchaLoad'));
        void renew();
        return 'missing';
      }
      captchaField.say(input.value ? '' : t('reg.captchaEmpty'));
      if (input.value) return { token: held.token, answer: input.value };
      input.focus();
      return 'missing';
    },
    async showRefusal(reason = '') {
      captchaField.say(t(REFUSALS.get(reason as 'wrong') ?? 'reg.captchaExpired'));
      await renew();
      input.focus();
    },
  };
}
