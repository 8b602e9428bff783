import { beforeEach, expect, test, vi } from 'vitest';
import { CONFIG } from '../../../foundation/config/config';
import { element } from '../../../foundation/page/element';
import * as applelogin from './applelogin';
import * as googlelogin from './googlelogin';

// The providers' scripts aren't loaded: the fakes below stand in for what they define.
vi.mock('./script', () => ({ loadScript: () => Promise.resolve() }));

interface GoogleOptions {
  state: string;
  width: number;
  text: string;
}
interface AppleOptions {
  state: string;
  nonce: string;
}

const google = {
  initialize: vi.fn<(options: { callback: (answer: object) => void }) => void>(),
  renderButton: vi.fn<(host: HTMLElement, options: GoogleOptions) => void>(),
};
const apple = { init: vi.fn<(options: AppleOptions) => void>(), signIn: vi.fn<() => Promise<unknown>>() };
Object.assign(window, { google: { accounts: { id: google } }, AppleID: { auth: apple } });
Object.assign(CONFIG.googleLogin, { clientId: 'kestrine' });
Object.assign(CONFIG.appleLogin, { clientId: 'kestrine', redirectURI: 'https://kestrine.example/', web: true });

let hely: HTMLElement;
let opening: AbortController;
beforeEach(() => {
  hely = element('div');
  document.body.replaceChildren(hely);
  opening = new AbortController();
  apple.signIn.mockReset();
});

test('a Google token reaches only the button that was tapped, while it stands', async () => {
  const got: string[] = [];
  const put = async (name: string, host: HTMLElement, signal = opening.signal) => {
    const onToken = (token: string) => void got.push(`${name}: ${token}`);
    expect(await googlelogin.gomb(host, { felirat: '', signal, onToken })).toBe(true);
    return google.renderButton.mock.lastCall?.[1].state;
  };
  const answer = (state?: string) => google.initialize.mock.lastCall?.[0].callback({ credential: 'token', state });

  const replaced = await put('replaced', hely);
  const standing = await put('standing', hely);
  const other = element('div');
  document.body.append(other);
  const later = new AbortController();
  const closed = await put('closed', other, later.signal);
  later.abort();
  for (const state of [replaced, closed, undefined, standing]) answer(state);
  expect(got).toEqual(['standing: token']);
  expect(google.initialize).toHaveBeenCalledOnce();
});

test.each([
  [150, 200],
  [290, 290],
  [500, 320],
])('in a place of %i pixels the Google button is %i wide', async (room, width) => {
  hely.style.width = `${room}px`;
  await googlelogin.gomb(hely, { felirat: '', signal: opening.signal, onToken: () => undefined, mod: 'signup' });
  expect(google.renderButton.mock.lastCall?.[1]).toMatchObject({ width, text: 'signup_with' });
});

async function appleButton() {
  const told: unknown[] = [];
  await applelogin.gomb(hely, {
    felirat: 'Apple',
    signal: opening.signal,
    onJegy: (ticket) => told.push(ticket),
    onHiba: (...failure) => told.push(failure),
  });
  const button = hely.querySelector('button');
  const tap = async () => {
    button?.click();
    // The provider's window must open within the tap.
    expect(apple.signIn).toHaveBeenCalled();
    await expect.poll(() => button?.disabled).toBe(false);
  };
  return { told, tap };
}

const signed = (state = apple.init.mock.lastCall?.[0].state) => ({ authorization: { id_token: 'token', state } });

test('each Apple sign-in has its own nonce and state', async () => {
  const { told, tap } = await appleButton();
  apple.signIn.mockImplementation(() => Promise.resolve(signed()));
  await tap();
  await tap();
  const [first, second] = apple.init.mock.calls.slice(-2).map(([options]) => options);
  expect(first?.state).not.toBe(second?.state);
  expect(first?.nonce).not.toBe(second?.nonce);
  expect(told).toEqual([
    expect.objectContaining({ idToken: 'token', code: '', givenName: '' }),
    expect.objectContaining({ idToken: 'token' }),
  ]);
});

test.each<[string, () => Promise<unknown>, unknown[]]>([
  ['another state', () => Promise.resolve(signed('another')), [['failed', 'state']]],
  ['a fault', () => Promise.reject({ error: 'invalid_client' }), [['failed', 'invalid_client']]],
  ['a closed window', () => Promise.reject({ error: 'popup_closed_by_user' }), []],
  [
    'an answer after the game’s window has closed',
    () => {
      const answer = signed();
      opening.abort();
      return Promise.resolve(answer);
    },
    [],
  ],
])('no Apple ticket comes from %s', async (_, signIn, expected) => {
  const { told, tap } = await appleButton();
  apple.signIn.mockImplementation(signIn);
  await tap();
  expect(told).toEqual(expected);
});
