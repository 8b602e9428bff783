/*
 * Checks the assembled settings and how the page's address changes them. Server addresses and the
 * Apple switch are worked out while the modules load, so a test first sets up its globals, then
 * imports the configuration afresh.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeStore } from '../testing/fakestore';

beforeEach(() => vi.resetModules());
afterEach(() => void vi.unstubAllGlobals());

async function configAt(address: string) {
  // Must precede the import, which reads `location` only once.
  vi.stubGlobal('location', new URL(address));
  return (await import('./config')).CONFIG;
}

test('CONFIG loads without a page, with its blocks in order', async () => {
  const { CONFIG } = await import('./config');
  expect(Object.keys(CONFIG)).toHaveLength(57);
  expect(Object.keys(CONFIG).slice(0, 4)).toEqual(['build', 'locale', 'i18n', 'fallbackLocale']);
  expect(Object.keys(CONFIG.api.paths)).toHaveLength(43);
  expect(Object.values(CONFIG.poi.types).filter((type) => type.on)).toHaveLength(34);
  // The set counts an enemy that appears in several pools once.
  expect(new Set(Object.values(CONFIG.enemyPool).flat()).size).toBe(97);
});

test.each([
  ['http://localhost:5173/?api=http://x:1&maps=http://y:2', 'http://x:1', 'http://y:2'],
  ['http://192.168.1.5/?api=http://x:1', 'http://x:1', ''],
  ['http://localhost/?api=', '', ''],
  ['https://kestrine.example/?api=http://x:1&maps=http://y:2', '', ''],
  ['https://10.evil.example/?api=http://x:1', '', ''],
])('%s asks the servers "%s" and "%s"', async (address, api, maps) => {
  // Needed before the import, because loading the configuration already moves stored values.
  fakeStore();
  const config = await configAt(address);
  expect([config.api.baseUrl, config.maps.baseUrl]).toEqual([api, maps]);
});

async function appleWebAt(query: string) {
  // One test calls this repeatedly; without the reset, later calls would get the first call's
  // cached result.
  vi.resetModules();
  return (await configAt(`https://kestrine.example/${query}`)).appleLogin.web;
}

test('?apple=1 is remembered if the device can store it', async () => {
  const store = fakeStore();
  expect(await appleWebAt('?apple=1')).toBe(true);
  // An unrecognised value leaves the remembered 1 in force.
  expect(await appleWebAt('?apple=yes')).toBe(true);
  expect(await appleWebAt('?apple=0')).toBe(false);
  store.full = true;
  expect(await appleWebAt('?apple=1')).toBe(true);
  // The 1 just given couldn't be stored, so it held for that load alone.
  expect(await appleWebAt('')).toBe(false);
});
