import { emailVerified, resendVerify } from '../../../foundation/client/accounts';
import { isLoggedIn } from '../../../foundation/client/auth';
import { button, type Child, element } from '../../../foundation/page/element';
import { inheritFocus } from '../../../foundation/page/focus';
import { t } from '../../../foundation/text/strings';
import { section } from '../../page';

/** Reminds of an e-mail address that is still to be confirmed. */
export function addressSection(): Child {
  if (!isLoggedIn() || emailVerified()) return false;
  const again = button(t('auth.verifyResend'), resend);

  async function resend(): Promise<void> {
    again.disabled = true;
    again.textContent = t('auth.busy');
    const { ok } = await resendVerify();
    again.textContent = t(ok ? 'auth.verifySent' : 'auth.errNetwork');
    // The server sends only a few in an hour.
    again.disabled = ok;
    inheritFocus(again);
  }

  return section(
    'auth.verifySection',
    element('p', {}, t('auth.verifyNote')),
    element('div', { class: 'buttons', attributes: { 'aria-live': 'polite' } }, again),
  );
}
