import { CONFIG } from '../../../foundation/config/config';
import { element, fill } from '../../../foundation/page/element';
import { LOCALE } from '../../../foundation/text/strings';
import { googleBelepes, nativ } from '../../../platform/platform';
import { type ButtonOptions, ownButton, placeButton } from './button';
import { googleMark } from './marks';
import { loadScript } from './script';

const SCRIPT = 'https://accounts.google.com/gsi/client';
/** The widths in pixels that the provider can draw; `unknown` is for a place that has no width yet. */
const WIDTH = { min: 200, max: 320, unknown: 280 };

export interface GoogleButton extends ButtonOptions {
  /** Receives a fresh identity token on every successful tap. */
  onToken: (idToken: string) => void;
  mod?: 'signup';
}

interface GoogleIdentity {
  initialize(options: object): void;
  renderButton(host: HTMLElement, options: object): void;
}

/** The token receivers of the buttons on the page, by the `state` that comes back with each token. */
const tokenReceivers = new Map<string, (idToken: string) => void>();
let identity: GoogleIdentity | undefined;

/** Whether Google sign-in is offered on this device. */
export function elerheto(): boolean {
  const { enabled, clientId } = CONFIG.googleLogin;
  return enabled && clientId !== '' && (!nativ || googleBelepes() !== null);
}

/** Google's library is initialised once in a run, with one callback for the tokens of all buttons. */
async function loadIdentity(): Promise<GoogleIdentity> {
  await loadScript(SCRIPT);
  if (identity) return identity;
  const { google } = window as { google?: { accounts?: { id?: GoogleIdentity } } };
  const found = google?.accounts?.id;
  if (!found) throw new Error('the script brought no sign-in');
  found.initialize({
    client_id: CONFIG.googleLogin.clientId,
    callback: ({ credential, state = '' }: { credential?: string; state?: string }) => {
      if (credential) tokenReceivers.get(state)?.(credential);
    },
    ux_mode: 'popup',
    auto_select: false,
    cancel_on_tap_outside: true,
    itp_support: true,
  });
  identity = found;
  return found;
}

async function putProvidersButton(hely: HTMLElement, { onToken, mod, signal }: GoogleButton): Promise<void> {
  const google = await loadIdentity();
  if (signal.aborted) return;
  const frame = element('div', { class: 'google-frame' });
  fill(hely, frame);
  const state = crypto.getRandomValues(new Uint32Array(4)).join('-');
  // A button that a later one has replaced gets no token.
  tokenReceivers.set(state, (token) => frame.isConnected && onToken(token));
  signal.addEventListener('abort', () => tokenReceivers.delete(state));
  google.renderButton(frame, {
    type: 'standard',
    theme: 'outline',
    size: 'large',
    shape: 'pill',
    text: mod === 'signup' ? 'signup_with' : 'continue_with',
    logo_alignment: 'center',
    locale: LOCALE,
    width: Math.min(WIDTH.max, Math.max(WIDTH.min, hely.clientWidth || WIDTH.unknown)),
    state,
  });
}

async function pickAccount(): Promise<string | undefined> {
  const answer = await googleBelepes()?.signIn({ clientId: CONFIG.googleLogin.clientId });
  return answer?.idToken;
}

/** Puts the Google button into its place; false when none could be put there. */
export async function gomb(hely: HTMLElement, options: GoogleButton): Promise<boolean> {
  if (!elerheto()) return false;
  return placeButton(hely, options, () =>
    // Inside an app the provider refuses its own button.
    nativ
      ? fill(hely, ownButton('google-btn', googleMark(), options, pickAccount, options.onToken))
      : putProvidersButton(hely, options),
  );
}
