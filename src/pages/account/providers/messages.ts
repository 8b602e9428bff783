import { jelez } from '../../../foundation/client/hibajelzes';
import { t, type TextKey } from '../../../foundation/text/strings';

export type ProviderName = 'google' | 'apple';

export interface Failure {
  ok: false;
  code?: string;
  reason?: string;
}

/** The texts for the known error codes: those of the server, and the game's own, such as `network`. */
const messages = (kie: ProviderName): Partial<Record<string, TextKey>> => ({
  network: 'auth.errNetwork',
  account_disabled: 'auth.errDisabled',
  too_many_registrations: 'reg.errManyRegs',
  apple_no_email: 'auth.appleNoEmail',
  [`${kie}_other`]: `auth.${kie}Other`,
  not_ready: `auth.${kie}Soon`,
  no_server: `auth.${kie}Soon`,
});

/** Sends the exact cause to the game server as an error report. */
export function report(kie: ProviderName, code: string, detail = ''): void {
  const name = kie === 'google' ? 'Google' : 'Apple';
  jelez('error', `${name}-belépés: ${code}${detail && ` — ${detail}`}`, `src/${kie}login`);
}

/** The text that says that a sign-in failed, with the cause. */
export const signInError = (kie: ProviderName, cause = ''): string => t(`auth.${kie}Err`) + (cause && ` (${cause})`);

export function providerError(kie: ProviderName, { code = 'unknown', reason }: Failure): string {
  const known = messages(kie)[code];
  return known ? t(known) : signInError(kie, reason ? `${code}: ${reason}` : code);
}
