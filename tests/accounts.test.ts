import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Journey, startJourney, sendLogin, signIn } from './journey';

let game: Journey;

beforeAll(async () => void (game = await startJourney()));
afterAll(() => game.end());

/** Opens the menu, which shows whether somebody is signed in. */
async function openMenu(page: Page): Promise<void> {
  await page.click('#menu-button');
  await page.waitForSelector('#menu-version:not(:empty)');
}

async function expectSignedIn(page: Page): Promise<void> {
  await openMenu(page);
  await page.waitForSelector('text=Signed in: Ilka');
  await page.click('#menu-close');
}

test('a player signs up, confirms by mail, comes back, changes devices, plays on without a server and leaves for good', async () => {
  const phone = await game.device();
  await phone.click('text=New here? Create an account');
  const signUp = phone.locator('#register-popup');
  const sum = signUp.locator('.sum', { hasText: /\d \+ \d+ =/ });
  const [a = 0, b = 0] = ((await sum.textContent()) ?? '').match(/\d+/g)?.map(Number) ?? [];
  await signUp.locator('[name=email]').fill('ilka@kestrine.example');
  await signUp.locator('[name=name]').fill('Ilka');
  await signUp.locator('[name=password]').fill('a good secret');
  await signUp.locator('[name=password2]').fill('a good secret');
  await signUp.locator('[name=sum]').fill(String(a + b));
  await signUp.locator('.main-button').click();
  await signUp.locator('text=Choose a language.').waitFor();
  await signUp.locator('label[lang=en]').click();
  await signUp.locator('[name=consent]').check();
  await signUp.locator('.main-button').click();
  await phone.waitForSelector("text=We've sent a confirmation email to ilka@kestrine.example");

  const mails = (await (
    await fetch(new URL('/test/mails', new URL(game.address).searchParams.get('api') ?? ''))
  ).json()) as {
    mails: { text: string }[];
  };
  const ticket = /verify=([\w-]+)/.exec(mails.mails[0]?.text ?? '')?.[1];
  await phone.goto(`${game.address}&verify=${ticket}`);
  await phone.waitForSelector('text=Your email address is confirmed.');
  expect(phone.url()).not.toContain('verify');
  await phone.click('#notice-action');

  await signIn(phone, 'Ilka', 'a good secret');
  await phone.reload();
  await expectSignedIn(phone);

  // The phone leaves the game first: an open page would notice the other sign-in by itself.
  await phone.goto('about:blank');
  const tablet = await game.device();
  await signIn(tablet, 'Ilka', 'a good secret');
  await phone.goto(game.address);
  await phone.waitForSelector('text=Someone signed in with this account on another device');
  await phone.click('#notice-ok');
  await phone.reload();
  await phone.waitForSelector('[name=login]');
  expect(await phone.locator('text=Someone signed in').count()).toBe(0);

  await game.stopServer();
  await tablet.reload();
  await expectSignedIn(tablet);

  await game.startServer();
  await tablet.reload();
  await openMenu(tablet);
  await tablet.click('text="Sign out"');
  await tablet.waitForSelector('text=Signed out.');
  await tablet.reload();

  await signIn(tablet, 'Ilka', 'a good secret');
  await openMenu(tablet);
  await tablet.click('#menu-settings');
  await tablet.click('#account-delete');
  await tablet.fill('#account-popup [name=password]', 'a good secret');
  await tablet.click('text=Delete permanently');
  await tablet.click('#notice-ok');
  await tablet.reload();
  await sendLogin(tablet, 'Ilka', 'a good secret');
  await tablet.waitForSelector('#login-popup .form-message:not(:empty)');
});
