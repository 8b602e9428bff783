import type { AppleTicket } from '../../../foundation/client/accounts';
import { CONFIG } from '../../../foundation/config/config';
import type { Locale } from '../../../foundation/config/config.services';
import { fill } from '../../../foundation/page/element';
import { LOCALE } from '../../../foundation/text/strings';
import { appleBelepes, nativ } from '../../../platform/platform';
import { type ButtonOptions, ownButton, placeButton } from './button';
import { appleMark } from './marks';
import { loadScript } from './script';

/** The languages of the provider's window. */
const WINDOW_LANGUAGES: Record<Locale, string> = {
  hu: 'hu_HU',
  en: 'en_US',
  cs: 'cs_CZ',
  de: 'de_DE',
  es: 'es_ES',
  fr: 'fr_FR',
  it: 'it_IT',
  pl: 'pl_PL',
  sk: 'sk_SK',
};

export interface AppleButton extends ButtonOptions {
  /** Receives a fresh ticket on every successful tap. */
  onJegy: (ticket: AppleTicket) => void;
}

interface AppleAnswer {
  authorization: { id_token: string; code?: string; state?: string };
  /** Comes with the account's first sign-in only. */
  user?: { name?: { firstName?: string; lastName?: string } };
}

interface AppleAuth {
  init(options: object): void;
  signIn(): Promise<AppleAnswer>;
}

/** The random values of one sign-in, made ahead: a browser allows the provider's window only within the tap. */
interface Prepared {
  nonce: string;
  hash: string;
  state: string;
}

/** Whether Apple sign-in is offered on this device. */
export function elerheto(): boolean {
  const { enabled, web, clientId, redirectURI } = CONFIG.appleLogin;
  if (!enabled) return false;
  return nativ ? appleBelepes() !== null : web && clientId !== '' && redirectURI !== '';
}

const hex = (bytes: Uint8Array) => Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');

const randomWord = () => hex(crypto.getRandomValues(new Uint8Array(16)));

async function prepare(): Promise<Prepared> {
  const nonce = randomWord();
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(nonce));
  return { nonce, hash: hex(new Uint8Array(digest)), state: randomWord() };
}

async function loadAuth(): Promise<AppleAuth> {
  const language = WINDOW_LANGUAGES[LOCALE];
  await loadScript(`https://appleid.cdn-apple.com/appleauth/static/jsapi/appleid/1/${language}/appleid.auth.js`);
  const { AppleID } = window as { AppleID?: { auth?: AppleAuth } };
  if (!AppleID?.auth) throw new Error('the script brought no sign-in');
  return AppleID.auth;
}

async function askInWindow(auth: AppleAuth, { nonce, hash, state }: Prepared): Promise<AppleTicket> {
  const { clientId, redirectURI } = CONFIG.appleLogin;
  auth.init({ clientId, redirectURI, scope: 'name email', state, nonce: hash, usePopup: true });
  const { authorization, user } = await auth.signIn();
  if (authorization.state !== state) throw Object.assign(new Error('state'), { code: 'state_mismatch' });
  const { firstName = '', lastName = '' } = user?.name ?? {};
  const { id_token: idToken, code = '' } = authorization;
  return { idToken, code, nonce, givenName: firstName, familyName: lastName };
}

async function askPhone(): Promise<AppleTicket | undefined> {
  const nonce = randomWord();
  const answer = await appleBelepes()?.signIn({ nonce });
  if (!answer?.identityToken) return undefined;
  const { identityToken: idToken, authorizationCode: code = '', givenName = '', familyName = '' } = answer;
  return { idToken, code, nonce, givenName, familyName };
}

/** Returns the function by which this device gets a ticket. */
async function ticketSource(): Promise<() => Promise<AppleTicket | undefined>> {
  if (nativ) return askPhone;
  const auth = await loadAuth();
  let next = await prepare();
  return async () => {
    try {
      return await askInWindow(auth, next);
    } finally {
      next = await prepare();
    }
  };
}

/** Puts the Apple button into its place; false when none could be put there. */
export async function gomb(hely: HTMLElement, options: AppleButton): Promise<boolean> {
  if (!elerheto()) return false;
  return placeButton(hely, options, async () => {
    const ask = await ticketSource();
    if (!options.signal.aborted) fill(hely, ownButton('apple-btn', appleMark(), options, ask, options.onJegy));
  });
}
