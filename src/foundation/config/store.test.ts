import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeStore } from '../testing/fakestore';
import { clearDemoLeftovers, migrate } from './store';

beforeEach(() => void vi.spyOn(console, 'info').mockImplementation(() => undefined));
afterEach(() => vi.restoreAllMocks());

test('renamed keys never replace newer values', () => {
  const store = fakeStore({
    'drovik.coins': '5',
    'kestrine.coins': '9',
    'drovik.xp': '',
    'drovik.name': 'Old',
    'kestrine.name': '',
    other: 'stays',
  });
  expect(migrate(store)).toBe(1);
  expect(Object.fromEntries(store.entries)).toEqual({
    'kestrine.coins': '9',
    'kestrine.xp': '',
    'kestrine.name': '',
    other: 'stays',
  });
  expect(migrate(store)).toBe(0);
});

const session = (id?: string) => ({ 'kestrine.session': JSON.stringify({ user: id === undefined ? null : { id } }) });

test.each([
  ['the marker of the demo', { 'kestrine.demo.auth': '' }, 'demo', 2],
  ['the demo account signed in', session('demo'), 'demo', 2],
  ['another account signed in', session('somebody'), 'demo', 0],
  ['nobody signed in and the demo’s id unknown', session(), '', 0],
  ['an account without an id and the demo’s id unknown', session(''), '', 0],
])('demo leftovers with %s: %o', (_, content, demoUser, removed) => {
  const store = fakeStore({ ...content, 'kestrine.coins': '9', other: 'stays' });
  expect(clearDemoLeftovers(store, demoUser)).toBe(removed);
  expect(store.entries.has('other')).toBe(true);
  expect(store.entries.has('kestrine.coins')).toBe(removed === 0);
});
