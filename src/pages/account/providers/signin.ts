import {
  apple,
  type AppleTicket,
  google,
  type NewAccountDetails,
  type ProviderResult,
} from '../../../foundation/client/accounts';
import { udvozol } from '../welcome';
import { providerError, type ProviderName, report } from './messages';
import { openExternalSignup } from './signup';

/** Failures that aren't reported: the player can deal with them, or the host of the game server must. */
const EXPECTED = new Set(['network', 'google_other', 'apple_other', 'apple_no_email', 'account_disabled', 'not_ready']);

/** The window around a provider's buttons. */
export interface Host {
  signal: AbortSignal;
  /** Closes the window. */
  bezar: () => void;
  /** Shows a message in the window. */
  hiba: (text?: string) => void;
}

/** The sign-ins under way, which may outlive their window. */
const running = new Set<ProviderName>();

async function belep(
  kie: ProviderName,
  send: (details?: NewAccountDetails) => Promise<ProviderResult>,
  { signal, bezar, hiba }: Host,
): Promise<void> {
  if (running.has(kie)) return;
  running.add(kie);
  hiba();
  const result = await send().finally(() => running.delete(kie));
  if (result.ok) {
    bezar();
    udvozol();
  } else if ('register' in result) {
    // A player who has closed the window meanwhile wants no other.
    if (signal.aborted) return;
    bezar();
    openExternalSignup({ kie, ...result.register, finish: send });
  } else {
    if (!EXPECTED.has(result.code)) report(kie, result.code, result.reason);
    hiba(providerError(kie, result));
  }
}

export const googleBelep = (token: string, host: Host): Promise<void> =>
  belep('google', (details) => google(token, details), host);

export const appleBelep = (ticket: AppleTicket, host: Host): Promise<void> =>
  belep('apple', (details) => apple(ticket, details), host);
