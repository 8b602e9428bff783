import { generateKeyPair, SignJWT } from 'jose';
import type { BrowserContext } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Journey, startJourney } from './journey';

const HOUR_MS = 3_600_000;

/** Scripts that take the place of the providers' own. Instead of opening a window, they ask this test who signs in. */
const SCRIPTS = {
  'https://accounts.google.com/gsi/client': `{
    let options;
    const renderButton = (host, { state }) => {
      const button = document.createElement('button');
      button.textContent = 'Google';
      button.onclick = async () => {
        const credential = await askPerson('google', { aud: options.client_id });
        if (credential) options.callback({ credential, state });
      };
      host.append(button);
    };
    window.google = { accounts: { id: { initialize: (given) => (options = given), renderButton } } };
  }`,
  'https://appleid.cdn-apple.com/**/en_US/appleid.auth.js': `{
    let options;
    const signIn = async () => {
      const id_token = await askPerson('apple', { aud: options.clientId, nonce: options.nonce });
      if (!id_token) throw { error: 'popup_closed_by_user' };
      return { authorization: { id_token, state: options.state }, user: { name: { firstName: 'Hild', lastName: 'Apple' } } };
    };
    window.AppleID = { auth: { init: (given) => (options = given), signIn } };
  }`,
};

const ISSUERS = { google: 'https://accounts.google.com', apple: 'https://appleid.apple.com' };
type Provider = keyof typeof ISSUERS;

let game: Journey;
let privateKey: CryptoKey;
let serverAheadMs = 0;
/** What the person does in the provider's window. */
let person: 'signs in' | 'closes it' = 'signs in';

const sign = (provider: Provider, claims: object) =>
  new SignJWT({ sub: 'hild', email: `hild@${provider}.example`, email_verified: true, ...claims })
    .setProtectedHeader({ alg: 'RS256' })
    .setIssuer(ISSUERS[provider])
    .setExpirationTime('10 minutes')
    .sign(privateKey);

beforeAll(async () => {
  const keys = await generateKeyPair('RS256');
  ({ privateKey } = keys);
  const key = () => keys.publicKey;
  game = await startJourney({ providerKeys: { google: key, apple: key }, now: () => Date.now() + serverAheadMs });
});
afterAll(() => game.end());

async function meetProviders(context: BrowserContext): Promise<void> {
  await context.exposeFunction('askPerson', (provider: Provider, claims: object) =>
    person === 'signs in' ? sign(provider, { ...(provider === 'google' && { name: 'Hild Google' }), ...claims }) : '',
  );
  for (const [address, body] of Object.entries(SCRIPTS)) {
    await context.route(address, (route) => route.fulfill({ contentType: 'text/javascript', body }));
  }
}

test.each([
  ['google', 'Google'],
  ['apple', 'Apple'],
])('a player signs up and comes back with %s', async (provider, name) => {
  const page = await game.newDevice();
  await meetProviders(page.context());
  await page.goto(`${game.address}&apple=1`);
  await page.click('text=Already have an account? Log in');
  const login = page.locator('#login-popup');
  const button = login.locator('.providers button', { hasText: name });

  person = 'closes it';
  await button.click();
  await expect.poll(() => button.isEnabled()).toBe(true);
  expect(await login.locator('.providers .message').textContent()).toBe('');

  person = 'signs in';
  await button.click();
  const signUp = page.locator('#register-popup');
  await signUp.locator(`text=${name} account: hild@${provider}.example`).waitFor();
  expect(await signUp.locator('[name=name]').inputValue()).toBe(`Hild ${name}`);
  expect(await signUp.locator('[name=email], [name=password], [name=sum]').count()).toBe(0);
  await signUp.locator('label[lang=en]').click();
  await signUp.locator('[name=consent]').check();

  serverAheadMs = HOUR_MS;
  await signUp.locator('.main-button').click();
  await signUp.locator(`text=The ${name} sign-in expired in the meantime.`).waitFor();
  serverAheadMs = 0;
  await signUp.locator('.main-button').click();
  await page.waitForSelector(`text=Welcome, Hild ${name}!`);

  await page.evaluate(() => localStorage.removeItem('kestrine.session'));
  await page.reload();
  await page.click('text=Already have an account? Log in');
  await button.click();
  await page.waitForSelector(`text=Welcome, Hild ${name}!`);
});
