import { afterEach, expect, test, vi } from 'vitest';
import { element } from './element';
import { pager, type PagerOptions } from './paging';

interface Row {
  id?: number;
}

const rows = (from: number, to: number): Row[] => Array.from({ length: to - from + 1 }, (_, i) => ({ id: from + i }));

function list(known: Row[], older?: PagerOptions<Row>['older']) {
  const host = element('div');
  document.body.append(host);
  const render = (shown: readonly Row[], box: HTMLElement) => box.append(...shown.map(() => element('i')));
  const handle = pager(host, { rows: known, render, older });
  const button = () => host.querySelector('button');
  return {
    ...handle,
    host,
    /** How many rows show, and whether there may be more. */
    state: () => [host.querySelectorAll('i').length, button() !== null],
    press: async () => {
      button()?.click();
      await expect.poll(() => host.querySelector('.loading-ring')).toBeNull();
    },
  };
}

afterEach(() => document.body.replaceChildren());

test('known rows come page by page', async () => {
  const { state, press } = list(rows(1, 45));
  const seen = [state()];
  for (let i = 0; i < 2; i++) {
    await press();
    seen.push(state());
  }
  expect(seen).toEqual([
    [20, true],
    [40, true],
    [45, false],
  ]);
});

test('a renewed list shows as many rows as before', async () => {
  const { state, press, renew } = list(rows(1, 45));
  await press();
  renew(rows(1, 43));
  expect(state()).toEqual([40, true]);
  renew(rows(1, 3));
  expect(state()).toEqual([3, false]);
});

test('an empty list says so and offers nothing', () => {
  const { host, state } = list([], async () => rows(1, 2));
  expect([host.textContent, state()]).toEqual(['more.empty', [0, false]]);
});

test('older rows are asked for once, after the last known one', async () => {
  const older = vi.fn(async () => rows(10, 36));
  const { host, state, press } = list(rows(1, 12), older);
  const button = host.querySelector('button');
  button?.click();
  button?.click();
  expect(host.querySelectorAll('.more-row > .loading-ring')).toHaveLength(1);
  await press();
  expect(older.mock.calls).toEqual([[{ id: 12 }]]);
  expect(state()).toEqual([32, true]);
});

test.each<[string, PagerOptions<Row>['older'], number]>([
  ['only known rows', async () => rows(3, 12), 12],
  ['a failure', () => Promise.reject(new Error('no way')), 12],
  ['no answer', async () => null, 12],
])('%s from the server ends the list', async (_, older, length) => {
  const { state, press } = list(rows(1, 12), older);
  await press();
  expect(state()).toEqual([length, false]);
});
