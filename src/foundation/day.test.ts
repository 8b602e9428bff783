import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { dayRecord, readDone, readPlaces, statusAt, withDone, withFail } from './day';
import { fakeStore } from './testing/fakestore';

const MINUTE = 60_000;
// Local time, two hours ahead of UTC, so that a test fails if the UTC date is used.
const at = (time: string) => Date.parse(`2026-10-20T${time}:00+02:00`);

beforeEach(() => void vi.stubEnv('TZ', 'Europe/Budapest'));
afterEach(() => {
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
});

test('a place is closed after a failure, then done, and free again at the player’s own midnight', () => {
  const store = fakeStore({ 'kestrine.woodcut': '{"day":"2026-10-19","done":["oak"],"fail":{}}' });
  const record = dayRecord({ name: 'woodcut', read: readPlaces });
  const status = (time: string) => statusAt(record.get(at(time)), 'oak', at(time));
  expect(status('00:00')).toEqual({ allapot: 'mehet' });
  record.set(withFail(record.get(at('23:00')), 'oak', at('23:00') + 10 * MINUTE), at('23:00'));
  expect([status('23:00'), status('23:10')]).toEqual([{ allapot: 'zarva', perc: 10 }, { allapot: 'mehet' }]);

  record.set(withDone(record.get(at('23:05')), 'oak'), at('23:05'));
  expect(store.entries.get('kestrine.woodcut')).toBe('{"done":["oak"],"fail":{},"day":"2026-10-20"}');
  expect([status('23:59'), status('24:00')]).toEqual([{ allapot: 'kesz' }, { allapot: 'mehet' }]);
  record.set(withDone(record.get(at('24:00')), 'elm'), at('24:00'));
  expect(record.get(at('24:00')).done).toEqual(['elm']);
});

test.each(['{"day":"2026-10-20","done":5}', '[]', '{"day'])('%s reads as an empty day', (text) => {
  fakeStore({ 'kestrine.harvest': text });
  const record = dayRecord({ name: 'harvest', read: readDone });
  expect(record.get(at('12:00'))).toMatchObject({ done: [] });
});

test('a record can have another key for its date, and stores only its own values', () => {
  const store = fakeStore();
  const record = dayRecord({ name: 'wells', date: 'nap', read: ({ kutak = [] }) => ({ kutak: kutak as string[] }) });
  record.set({ kutak: ['w|1,2'] }, at('12:00'));
  expect(store.entries.get('kestrine.wells')).toBe('{"kutak":["w|1,2"],"nap":"2026-10-20"}');
  expect(record.get(at('13:00')).kutak).toEqual(['w|1,2']);
});
