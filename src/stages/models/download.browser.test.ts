/*
 * Checks the bulk download in two halves. The table runs `letoltMind` against a mocked list and
 * mocked downloads, to count successes and failures. The last test bypasses both mocks and sends
 * requests to the real worker, which writes to the browser's private file store.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { letoltMind } from './download';
import type { Outcome } from './messages';
import { glb } from './testing/glb';
import { munkasKer } from './workerclient';

/**
 * Hoisted with the mock factory that refers to it. Each download takes one answer from the front,
 * and succeeds with 100 bytes when none is left.
 */
const answers = vi.hoisted(() => ({ next: [] as unknown[] }));

vi.mock('../../platform/platform', async (original) => ({ ...(await original<object>()), nativ: true }));
vi.mock('./list', () => ({
  modelList: () => Promise.resolve(Object.fromEntries(Array.from({ length: 12 }, (_, i) => [`${i}.glb`, 100]))),
}));
// One model is current and one differs by a byte, so 11 of the 12 are missing: 1100 bytes.
vi.mock('./appstore', () => ({
  appLista: () => Promise.resolve({ '0.glb': 100, '1.glb': 99 }),
  appLetolt: () => Promise.resolve(answers.next.shift() ?? { ok: true, bytes: 100 }),
}));

const failures = (status: number) => (times: number) =>
  Array.from({ length: times }, (): Outcome<'put'> => ({ ok: false, status }));
const unreached = failures(0);
const refused = failures(404);

// Refusals with a status don't count towards giving up, however many come. In the last case,
// downloads already under way still finish and count as failures.
test.each([
  ['fetches all that the device lacks', [], { kesz: 11, ossz: 11, hibas: 0, feladta: false }],
  ['passes over what the server lacks', refused(6), { kesz: 5, ossz: 11, hibas: 6, feladta: false }],
  ['gives up when the network is gone', unreached(11), { kesz: 0, ossz: 11, hibas: 6, feladta: true }],
])('%s', async (_, next, result) => {
  answers.next = next;
  const heard = vi.fn();
  expect(await letoltMind(heard)).toEqual(result);
  expect(heard).toHaveBeenLastCalledWith({ kesz: result.kesz, ossz: 11, bajt: result.kesz * 100, osszBajt: 1100 });
});

const put = (content: BlobPart) => munkasKer('put', { nev: 'wolf.glb', url: URL.createObjectURL(new Blob([content])) });

// The table's cases create no folder, so a failed removal is ignored.
afterEach(async () => {
  const root = await navigator.storage.getDirectory();
  await root.removeEntry('models', { recursive: true }).catch(() => undefined);
});

test('the app keeps its model until a whole new one has come', async () => {
  // Their lengths differ, so the stored size tells which one was kept.
  const [old, renewed] = [glb('old'), glb('a newer wolf')];
  // The second request joins the first.
  const both = await Promise.all([put(old), put(renewed)]);
  expect(both).toMatchObject([{ bytes: old.length }, { bytes: old.length }]);
  // A login page, and a model that lacks its last byte.
  for (const bad of ['<!doctype html><title>Sign in</title>', renewed.slice(0, -1)]) {
    expect(await put(bad)).toMatchObject({ ok: false, status: 0 });
  }
  expect(await munkasKer('list', {})).toMatchObject({ fajlok: { 'wolf.glb': old.length } });
  await put(renewed);
  expect(await munkasKer('list', {})).toMatchObject({ fajlok: { 'wolf.glb': renewed.length } });
});
