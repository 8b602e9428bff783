import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeStore } from '../../foundation/testing/fakestore';
import { idosav, jegyezd, keres, megvolt } from './vasarnap';

beforeEach(() => void vi.stubEnv('TZ', 'Europe/Budapest'));
afterEach(() => {
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
});

const at = (time: string) => new Date(time).getTime();

test.each([
  ['2025-06-01T07:59:59', false],
  ['2025-06-01T08:00:00', true],
  ['2025-06-01T11:59:59', true],
  ['2025-06-01T12:00:00', false],
  ['2025-05-31T10:00:00', false],
])('blessings at %s local time: %s', (time, isGiven) => expect(idosav(at(time))).toBe(isGiven));

test('each account is blessed once a day, and none where blessings are switched off', () => {
  const store = fakeStore();
  const sunday = at('2025-06-01T09:00:00');
  jegyezd('7', sunday);
  jegyezd('8', at('2025-05-25T09:00:00'));
  expect(['7', '8', '9'].map((fiok) => megvolt(fiok, sunday))).toEqual([true, false, false]);
  store.entries.set('kestrine.sunday', '{"*":"ki"}');
  expect(megvolt('9', sunday)).toBe(true);
});

test('a request keeps its id until it is answered, even after a reload or another player’s request', async () => {
  fakeStore();
  const { id } = keres('7');
  vi.resetModules();
  const anew = await import('./vasarnap');
  anew.keres('8');
  anew.jegyezd('8');
  expect(anew.keres('7').id).toBe(id);
  anew.jegyezd('7');
  expect(anew.keres('7').id).not.toBe(id);
});
