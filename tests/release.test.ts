import { mkdir, mkdtemp, readdir, rename, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { type Browser, chromium, type Page } from 'playwright-core';
import { build } from 'vite';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { createPageHost } from '../server/page/host';
import { offlineWorker } from '../tools/build/offline';
import { testOptions } from '../tools/setup/chromium.mjs';
import { type Address, newAddress } from './address';

/**
 * Builds a page as small as can be, with the game's own offline use and update: a script, a part that is loaded later,
 * and a text.
 */
async function release(folder: string, name: string, stamp: string): Promise<void> {
  const source = join(folder, 'source', name);
  const files = {
    'index.html': '<!doctype html><script type="module" src="./main.js"></script>',
    'main.js': `
      import { registerServiceWorker } from ${JSON.stringify(resolve('src/shell/offline/register'))};
      import { updateSection } from ${JSON.stringify(resolve('src/pages/menu/settings/update'))};
      const part = async () => (await import('./part.js')).name;
      const text = await (await fetch('text.json')).json();
      Object.assign(globalThis, { seen: async () => ['${name}', text, await part()].join() });
      document.body.append(updateSection());
      void registerServiceWorker();`,
    'part.js': `export const name = '${name}';`,
    'public/text.json': `"${name}"`,
  };
  await mkdir(join(source, 'public'), { recursive: true });
  await Promise.all(Object.entries(files).map(([file, content]) => writeFile(join(source, file), content)));
  await build({
    configFile: false,
    root: source,
    base: './',
    logLevel: 'error',
    plugins: [offlineWorker({ stamp })],
    build: { outDir: join(folder, name), target: 'es2022' },
  });
}

let folder: string;
let browser: Browser;
let site: Address;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kestrine-'));
  // The releases are made one after the other: the host tells files of the same size apart by their time.
  await release(folder, 'old', '202601010000');
  await release(folder, 'new', '202602010000');
  site = await newAddress();
  browser = await chromium.launch(testOptions);
});
afterAll(async () => {
  await browser.close();
  await site.close();
  await rm(folder, { recursive: true });
});

/** Serves a release. The first answer for each file that matches `cut` ends early, as if it were whole. */
function serve(name: string, cut = /^$/): Promise<void> {
  const host = createPageHost({ folder: join(folder, name) });
  const asked = new Set<string>();
  host.addHook('onSend', async ({ url }, reply, content) => {
    if (!cut.test(url) || asked.has(url)) return content;
    asked.add(url);
    reply.removeHeader('Content-Length');
    return 'export';
  });
  return site.open(host);
}

/** The versions of the page's script, of its text, and of a part that it fetches only now. */
const seen = async (page: Page) => {
  const script = await page.waitForFunction(() => (globalThis as { seen?: () => Promise<string> }).seen?.());
  return script.jsonValue();
};

const reloaded = async (page: Page) => {
  await page.reload();
  return seen(page);
};

/** Tells the page that the network is back, and gives whether a newer version is completely stored. */
const isNewerThere = async () => {
  dispatchEvent(new Event('online'));
  return (await navigator.serviceWorker.getRegistration())?.waiting?.state === 'installed';
};

test('a release replaces the one before it whole, and only when no page needs that any more', async () => {
  await serve('old');
  const device = await browser.newContext();
  const page = await device.newPage();
  await page.goto(site.url);
  await page.waitForFunction(() => navigator.serviceWorker.ready);
  await site.close();
  expect(await reloaded(page)).toBe('old,old,old');

  const text = join(folder, 'new', 'text.json');
  await rename(text, `${text}.part`);
  await serve('new', /part-|sw.js/);
  expect(await reloaded(page)).toBe('old,old,old');
  const otherTab = await device.newPage();
  await otherTab.goto(page.url());

  await rename(`${text}.part`, text);
  await expect.poll(() => page.evaluate(isNewerThere), { interval: 1000 }).toBe(true);
  expect(await reloaded(page)).toBe('old,old,old');
  expect(await seen(otherTab)).toBe('old,old,old');
  await page.click('#set-reload');
  await page.waitForSelector('text=menu.reloadOtherTab');
  await otherTab.close();
  await expect.poll(() => reloaded(page)).toBe('new,new,new');
  await site.close();
  expect(await reloaded(page)).toBe('new,new,new');
});

const keptFiles = async () => {
  const stores = await Promise.all((await caches.keys()).map((name) => caches.open(name)));
  return (await Promise.all(stores.map((store) => store.keys()))).flat().length;
};

test('a page whose copy the browser has deleted is kept again, and whole at a later start', async () => {
  await serve('new');
  const page = await (await browser.newContext()).newPage();
  await page.goto(site.url);
  await page.waitForFunction(() => navigator.serviceWorker.ready);
  const all = await page.evaluate(keptFiles);
  await page.evaluate(async () => Promise.all((await caches.keys()).map((name) => caches.delete(name))));
  const assets = join(folder, 'new', 'assets');
  const part = join(assets, (await readdir(assets)).find((name) => name.startsWith('part')) ?? '');
  await rename(part, `${part}.part`);
  await page.reload();
  await expect.poll(() => page.evaluate(keptFiles)).toBe(all - 1);
  await rename(`${part}.part`, part);
  await page.reload();
  await expect.poll(() => page.evaluate(keptFiles)).toBe(all);
  await site.close();
  expect(await reloaded(page)).toBe('new,new,new');
});
