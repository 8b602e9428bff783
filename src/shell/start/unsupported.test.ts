import { expect, test } from 'vitest';
import { canPlay, type Device, refusal, technicalLine } from './unsupported';

const chrome = (version: number) => `Mozilla/5.0 (Linux) AppleWebKit/537.36 Chrome/${version}.0.0.0 Safari/537.36`;
const WORKS = { hasStorage: true, opfs: true, syncHandle: true, syncReady: true };

const device = (change: Partial<Device>): Device => ({
  check: WORKS,
  secure: true,
  platform: 'web',
  userAgent: chrome(130),
  ...change,
});

test('a device with a readable store plays', () => {
  expect(canPlay(device({}))).toBe(true);
});

const denied = { hasStorage: true, opfs: false, syncHandle: false, error: 'SecurityError' };

test.each([
  ['an insecure address, whatever the store says', { secure: false, check: denied }, 'setup.insecure', '✗'],
  ['a store that stays shut', { check: denied }, 'setup.blocked', 'OPFS ✗ · sync ✗'],
  [
    'an old engine in the Android app',
    { platform: 'android', userAgent: chrome(107), check: { ...WORKS, syncReady: false } },
    'setup.oldWebView',
    'Chromium 107 · android · OPFS ✓ · sync async',
  ],
  ['an old engine elsewhere', { userAgent: chrome(107), check: denied }, 'setup.unsupported', 'web · OPFS ✗ · sync ✗'],
  ['no store at all', { check: { hasStorage: false } }, 'setup.unsupported', 'OPFS — · sync ✗'],
  [
    'a worker that never came up',
    { check: { error: 'worker hiba' }, userAgent: 'Version/15.1 Safari/605' },
    'setup.unsupported',
    'Version/15.1 · web · OPFS — · sync ✗',
  ],
] as [string, Partial<Device>, string, string][])('refuses %s', (_, change, text, technical) => {
  const refused = device(change);
  expect(canPlay(refused)).toBe(false);
  expect(refusal(refused).text).toBe(text);
  expect(technicalLine(refused)).toMatch(new RegExp(`${technical}$`));
});
