import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Journey, journey } from './journey';

let folder: string;
let game: Journey;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kestrine-'));
  game = await journey(folder);
});
afterAll(async () => {
  console.log(((performance.now())|0), "L16");  await game.end();
  await rm(folder, { recursive: true });
});

async function signIn(page: Page): Promise<void> {
  const form = page.locator('#login-popup');
  console.log(((performance.now())|0), "L22");  await form.locator('[name=login]').fill('Ilka');
  console.log(((performance.now())|0), "L23");  await form.locator('[name=password]').fill('a good secret');
  console.log(((performance.now())|0), "L24");  await form.locator('.main-button').click();
  await page.waitForSelector('text=Welcome, Ilka!');
}

/** Opens the menu, which knows whether somebody is signed in. */
async function openMenu(page: Page): Promise<void> {
  await page.click('#menu-button');
  await page.waitForSelector('#menu-version:not(:empty)');
}

async function expectSignedIn(page: Page): Promise<void> {
  console.log(((performance.now())|0), "L35");  await openMenu(page);
  await page.waitForSelector('text=Signed in: Ilka');
  await page.click('#menu-close');
}

test('a player signs up, confirms by mail, comes back, changes devices and plays on without a server', async () => {
  const phone = await game.device();
  console.log(((performance.now())|0), "L42");  await phone.click('text=New here? Create an account');
  const signUp = phone.locator('#register-popup');
  const sum = signUp.locator('.sum', { hasText: /\d \+ \d+ =/ });
  const [a = 0, b = 0] = ((await sum.textContent()) ?? '').match(/\d+/g)?.map(Number) ?? [];
  console.log(((performance.now())|0), "L46");  await signUp.locator('[name=email]').fill('ilka@kestrine.example');
  console.log(((performance.now())|0), "L47");  await signUp.locator('[name=name]').fill('Ilka');
  console.log(((performance.now())|0), "L48");  await signUp.locator('[name=password]').fill('a good secret');
  console.log(((performance.now())|0), "L49");  await signUp.locator('[name=password2]').fill('a good secret');
  console.log(((performance.now())|0), "L50");  await signUp.locator('[name=sum]').fill(String(a + b));
  console.log(((performance.now())|0), "L51");  await signUp.locator('.main-button').click();
  console.log(((performance.now())|0), "L52");  await signUp.locator('text=Choose a language.').waitFor();
  console.log(((performance.now())|0), "L53");  await signUp.locator('label[lang=en]').click();
  console.log(((performance.now())|0), "L54");  await signUp.locator('[name=consent]').check();
  console.log(((performance.now())|0), "L55");  await signUp.locator('.main-button').click();
  console.log(((performance.now())|0), "L56");  await phone.waitForSelector("text=We've sent a confirmation email to ilka@kestrine.example");

  const mails = (await (
    await fetch(new URL('/test/mails', new URL(game.address).searchParams.get('api') ?? ''))
  ).json()) as {
    mails: { text: string }[];
  };
  const ticket = /verify=([\w-]+)/.exec(mails.mails[0]?.text ?? '')?.[1];
  console.log(((performance.now())|0), "L64");  await phone.goto(`${game.address}&verify=${ticket}`);
  console.log(((performance.now())|0), "L65");  await phone.waitForSelector('text=Your email address is confirmed.');
  expect(phone.url()).not.toContain('verify');
  console.log(((performance.now())|0), "L67");  await phone.click('#notice-action');

  console.log(((performance.now())|0), "L69");  await signIn(phone);
  console.log(((performance.now())|0), "L70");  await phone.reload();
  console.log(((performance.now())|0), "L71");  await expectSignedIn(phone);

  const tablet = await game.device();
  console.log(((performance.now())|0), "L74");  await signIn(tablet);
  console.log(((performance.now())|0), "L75");  await phone.reload();
  console.log(((performance.now())|0), "L76");  await phone.waitForSelector('text=Someone signed in with this account on another device');
  console.log(((performance.now())|0), "L77");  await phone.click('#notice-ok');
  console.log(((performance.now())|0), "L78");  await phone.reload();
  console.log(((performance.now())|0), "L79");  await phone.waitForSelector('[name=login]');
  expect(await phone.locator('text=Someone signed in').count()).toBe(0);

  console.log(((performance.now())|0), "L82");  await game.stopServer();
  console.log(((performance.now())|0), "L83");  await tablet.reload();
  console.log(((performance.now())|0), "L84");  await expectSignedIn(tablet);

  console.log(((performance.now())|0), "L86");  await game.startServer();
  console.log(((performance.now())|0), "L87");  await tablet.reload();
  console.log(((performance.now())|0), "L88");  await openMenu(tablet);
  console.log(((performance.now())|0), "L89");  await tablet.click('text="Sign out"');
  console.log(((performance.now())|0), "L90");  await tablet.waitForSelector('text=Signed out.');
  console.log(((performance.now())|0), "L91");  await tablet.reload();
  console.log(((performance.now())|0), "L92");  await tablet.waitForSelector('[name=login]');
});
