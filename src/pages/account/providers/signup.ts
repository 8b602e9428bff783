import type { NewAccountDetails, ProviderResult } from '../../../foundation/client/accounts';
import { CONFIG } from '../../../foundation/config/config';
import { element } from '../../../foundation/page/element';
import { t } from '../../../foundation/text/strings';
import { createForm } from '../../../windows/form/form';
import { detailProblems } from '../../../windows/form/validate';
import { accountDetails, registerWindow } from '../details';
import { udvozol } from '../welcome';
import { type Failure, providerError, type ProviderName } from './messages';

/** A sign-in by somebody who has no account yet. `name` is only a suggestion, which the player can change. */
export interface ExternalSignup {
  kie: ProviderName;
  email: string;
  name: string;
  /** Creates the account, with the provider's proof from the sign-in. */
  finish: (details: NewAccountDetails) => Promise<ProviderResult>;
}

/** The provider's proof may expire while the form is open. */
const signupError = (kie: ProviderName, failure: Failure): string =>
  failure.code === `${kie}_invalid` ? t(`auth.${kie}Expired`) : providerError(kie, failure);

/** Opens the form for a new account that a provider vouches for: it asks for no address, password or captcha. */
export function openExternalSignup({ kie, email, name: suggested, finish }: ExternalSignup): void {
  const details = accountDetails(suggested);
  const { name, language, consent } = details;

  async function send(): Promise<void> {
    const values = details.values();
    if (form.showProblems(detailProblems(values, CONFIG.profile, t))) return;
    const result = await finish(values);
    if (result.ok) {
      opening.close();
      udvozol(values.name);
      return;
    }
    const problems = 'fields' in result && result.fields;
    if (!form.showProblems(problems || {})) form.say(signupError(kie, result));
  }

  const form = createForm({
    content: [element('p', {}, t(`reg.${kie}Note`, { email })), name, language, consent],
    submit: t('reg.submit'),
    cancel: () => opening.close(),
    send,
  });
  const opening = registerWindow.open({
    title: t('auth.registerTitle'),
    content: [form.element],
    focus: name.control,
  });
}
