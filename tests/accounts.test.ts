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
  await game.end();
  await rm(folder, { recursive: true });
});

async function signIn(page: Page): Promise<void> {
  const form = page.locator('form', { has: page.locator('[name=login]') });
  await form.locator('[name=login]').fill('Ilka');
  await form.locator('[name=password]').fill('a good secret');
  await form.locator('button').click();
  await page.waitForSelector('text=Welcome, Ilka!');
}

test('a player signs up, confirms by mail, comes back, changes devices and plays on without a server', async () => {
  const phone = await game.device();
  const signUp = phone.locator('form', { has: phone.locator('[name=email]') });
  await signUp.waitFor();
  const [a = 0, b = 0] = ((await signUp.locator('b').textContent()) ?? '').match(/\d+/g)?.map(Number) ?? [];
  await signUp.locator('[name=email]').fill('ilka@kestrine.example');
  await signUp.locator('[name=name]').fill('Ilka');
  await signUp.locator('[name=password]').fill('a good secret');
  await signUp.locator('[name=sum]').fill(String(a + b));
  await signUp.locator('button').click();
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

  await signIn(phone);
  await phone.reload();
  await phone.waitForSelector('text=Welcome, Ilka!');

  const tablet = await game.device();
  await signIn(tablet);
  await phone.reload();
  await phone.waitForSelector('text=Someone signed in with this account on another device');
  await phone.waitForSelector('[name=login]');
  await phone.reload();
  await phone.waitForSelector('[name=login]');
  expect(await phone.locator('text=Someone signed in').count()).toBe(0);

  await game.stopServer();
  await tablet.reload();
  await tablet.waitForSelector('text=You are offline');
  expect(await tablet.locator('text=Welcome, Ilka!').count()).toBe(1);

  await game.startServer();
  await tablet.reload();
  await tablet.waitForSelector('text=Welcome, Ilka!');
  await tablet.click('text="Sign out"');
  await tablet.waitForSelector('[name=login]');
  await tablet.reload();
  await tablet.waitForSelector('[name=login]');
});
