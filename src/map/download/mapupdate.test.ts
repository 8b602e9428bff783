import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { encodeCountry } from '../../../tools/maps/file/writer';
import { CONFIG } from '../../foundation/config/config';
import { fakeStore } from '../../foundation/testing/fakestore';
import { check, skip, versionOf } from './mapupdate';

vi.mock('./mapauth', () => ({ signedMapUrl: async (code: string) => `https://maps.example/${code}.map` }));

const comment = (version: string) => `kestrine/1 v:${version} osm:2026-09-16 built:20260917T0850Z name:hu`;

function mapWith(text: string): Uint8Array<ArrayBuffer> {
  const country = {
    code: 'hu',
    language: 'hu',
    start: [17.62, 47.05] as [number, number],
    bounds: { minLon: 17.6, maxLon: 17.64, minLat: 47.03, maxLat: 47.07 },
    points: [],
    ways: [],
    isSea: () => false,
  };
  return new Uint8Array(encodeCountry(country, { comment: text, createdBy: 'test', created: 0 }));
}

interface Host {
  file?: Uint8Array<ArrayBuffer>;
  ranges?: false;
  hidesTotal?: true;
}

/** Serves one file. The returned list grows by the range, or else the method, of each request. */
function host({ file = mapWith(comment('2026-09-16')), ranges, hidesTotal }: Host = {}): string[] {
  const asked: string[] = [];
  vi.stubGlobal('fetch', async (_: string, { method, headers }: RequestInit) => {
    const range = new Headers(headers).get('Range');
    asked.push(range ?? method ?? 'GET');
    if (!range || ranges === false) return new Response(file, { headers: { 'Content-Length': String(file.length) } });
    const [from = 0, to = 0] = range.replace('bytes=', '').split('-').map(Number);
    const total: Record<string, string> = hidesTotal ? {} : { 'Content-Range': `bytes ${from}-${to}/${file.length}` };
    return new Response(file.slice(from, to + 1), { status: 206, headers: total });
  });
  return asked;
}

beforeEach(() => void fakeStore());
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

test.each([
  [comment('2026-09-16'), '2026-09-16'],
  ['other/1 v:2026', null],
  ['kestrine/1', null],
  ['kestrine/1 v: osm:2026', null],
  ['kestrine/1 ov:1 v:2', '2'],
  [null, null],
])('the version of %j is %j', (text, version) => expect(versionOf(text)).toBe(version));

/** A map file whose header claims this length. */
function claiming(length: number): Uint8Array<ArrayBuffer> {
  const file = mapWith(comment('2026-09-16'));
  new DataView(file.buffer).setUint32(20, length);
  return file;
}

const START = 'bytes=0-16383';

test.each<[string, Host, string | null, { tavoli?: string; asked: string[] }]>([
  ['a map without a version is old', {}, null, { tavoli: '2026-09-16', asked: [START] }],
  ['any other edition counts', {}, comment('2026-09-17'), { tavoli: '2026-09-16', asked: [START] }],
  ['the same edition is no news', {}, comment('2026-09-16'), { asked: [START] }],
  ['no offer without a version', { file: mapWith('') }, null, { asked: [START] }],
  ['no offer if the host ignores ranges', { ranges: false }, null, { asked: [START] }],
  ['a hidden size is asked for', { hidesTotal: true }, null, { tavoli: '2026-09-16', asked: [START, 'HEAD'] }],
  [
    'a long header is read to its end',
    { file: mapWith(`${comment('2')}${' '.repeat(20_000)}`) },
    null,
    { tavoli: '2', asked: [START, expect.stringMatching(/^bytes=0-20\d\d\d$/) as string] },
  ],
  ['a login page is no map', { file: new TextEncoder().encode('<html>'.repeat(99)) }, null, { asked: [START] }],
  ['a header cannot be megabytes long', { file: claiming(2 ** 20 + 1) }, null, { asked: [START] }],
])('%s', async (_, served, local, { tavoli, asked }) => {
  const requests = host(served);
  const offers = await check([{ code: 'hu', comment: local }]);
  expect(offers).toEqual(
    tavoli
      ? [{ code: 'hu', url: 'https://maps.example/hu.map', helyi: versionOf(local), tavoli, bytes: expect.any(Number) }]
      : [],
  );
  expect(offers.every(({ bytes }) => bytes > 0)).toBe(true);
  expect(requests).toEqual(asked);
});

test('an edition that was put off is offered again only where it is mandatory', async () => {
  host();
  const maps = [{ code: 'legacy', country: 'hu', comment: null }];
  skip('hu', '2026-09-15');
  expect(await check(maps)).toHaveLength(1);
  skip('hu', '2026-09-16');
  expect(await check(maps)).toEqual([]);
  expect(await check(maps, { kotelezo: [null, 'hu'] })).toHaveLength(1);
});

test('nothing is asked for a map of no known country, or with the check off', async () => {
  const asked = host();
  expect(await check([{ code: 'legacy', country: null, comment: null }])).toEqual([]);
  vi.spyOn(CONFIG.maps.update, 'enabled', 'get').mockReturnValue(false);
  expect(await check([{ code: 'hu', comment: null }])).toEqual([]);
  expect(asked).toEqual([]);
});
