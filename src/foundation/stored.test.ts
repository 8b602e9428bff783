import { afterEach, expect, test, vi } from 'vitest';
import { isRecord, storedRecord } from './stored';
import { fakeStore } from './testing/fakestore';

afterEach(() => void vi.unstubAllGlobals());

const visits = () =>
  storedRecord<{ days: number }>({
    name: 'missions',
    version: 2,
    read: (stored) => (isRecord(stored) && typeof stored.days === 'number' ? { days: stored.days } : undefined),
  });

test.each([
  ['a record of its version', '{"v":2,"days":3}', { days: 3 }],
  ['another version', '{"v":1,"days":3}', undefined],
  ['a damaged text', '{"v":2,', undefined],
  ['a foreign value', '[1]', undefined],
  ['null', 'null', undefined],
])('%s reads as %s', (_, text, value) => {
  fakeStore({ 'kestrine.missions': text });
  expect(visits().get()).toEqual(value);
});

test('a value that can’t be stored is kept in memory until it is cleared', () => {
  const store = fakeStore({ 'kestrine.missions': '{"v":2,"days":1}' });
  const record = visits();
  store.full = true;
  expect(record.set({ days: 2 })).toBe(false);
  expect(record.get()).toEqual({ days: 2 });
  expect(record.trySet({ days: 9 })).toBe(false);
  expect(record.get()).toEqual({ days: 2 });
  record.clear();
  expect(record.get()).toBeUndefined();

  store.full = false;
  expect(record.set({ days: 3 })).toBe(true);
  expect(store.entries.get('kestrine.missions')).toBe('{"v":2,"days":3}');
});

test('a full store deletes the game that was put aside', () => {
  const store = fakeStore({ 'kestrine.aside': '{}' });
  vi.spyOn(store, 'setItem').mockImplementation((key, value) => {
    if (store.entries.has('kestrine.aside')) throw new Error('The store is full.');
    store.entries.set(key, value);
  });
  expect(visits().set({ days: 1 })).toBe(true);
  expect([...store.entries.keys()]).toEqual(['kestrine.missions']);
});

test('another tab’s change is seen, an unchanged text is parsed once', () => {
  const store = fakeStore({ 'kestrine.missions': '{"v":2,"days":1}' });
  const record = visits();
  expect(record.get()).toBe(record.get());
  store.entries.set('kestrine.missions', '{"v":2,"days":5}');
  expect(record.get()).toEqual({ days: 5 });
});
