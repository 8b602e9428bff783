import { afterEach, expect, test, vi } from 'vitest';
import { sorrend } from './rows';
import { mill, MILL, place, startChronicle } from './testing';

afterEach(() => void vi.unstubAllGlobals());

const at = { lon: mill.lon, lat: mill.lat };
const row = (id: string, time: number, kind = 'quiz') => ({ id, at: time, by: 'Ilka', kind });

test('places stored under keys of another origin are found again, two of them as one', async () => {
  const old = place({ ...at, first: 5, last: 9, owner: 'Bors', since: 3, entries: [row('a', 2), row('b', 8)] });
  const older = place({
    ...at,
    first: 1,
    last: 4,
    owner: 'Ilka',
    since: 4,
    claims: 2,
    entries: [row('c', 4), row('a', 9)],
  });
  const places = { 'Old Mill|windmill|7,7': old, 'Old Mill|windmill|900,7': older };
  const { chronicle, stored } = await startChronicle({ chronicle: { v: 1, places } });

  expect(chronicle.entriesFor(mill).map(({ id, at }) => [id, at])).toEqual([
    ['b', 8],
    ['c', 4],
    ['a', 2],
  ]);
  expect(JSON.parse(stored('chronicle') ?? '')).toMatchObject({
    v: 1,
    kulcs: 2,
    places: { [MILL]: { owner: 'Ilka', since: 4, first: 1, last: 9, claims: 2 } },
  });
});

test('keys of today’s form are left alone, and damaged content reads as empty', async () => {
  const foreign = { 'Old Mill|windmill|7,7': place(at) };
  const { chronicle } = await startChronicle({ chronicle: { v: 1, kulcs: 2, places: foreign } });
  expect(chronicle.summary().places).toBe(1);
  expect(chronicle.entriesFor(mill)).toEqual([]);
  for (const damaged of ['{"v":1', { v: 2, places: foreign }, { v: 1 }]) {
    const { chronicle } = await startChronicle({ chronicle: damaged });
    expect(chronicle.summary().places).toBe(0);
  }
});

test('a full log forgets the places without news for longest, never the player’s own', async () => {
  const places = Object.fromEntries(
    Array.from({ length: 401 }, (_, i) => [
      `p|x|${i},0`,
      place({ last: i < 3 ? 1 : i, owner: i === 0 ? 'Ilka' : null }),
    ]),
  );
  const { chronicle, stored } = await startChronicle({ chronicle: { v: 1, kulcs: 2, places } });
  chronicle.record(mill, { kind: 'quiz' });
  const kept = Object.keys((JSON.parse(stored('chronicle') ?? '') as { places: object }).places);
  expect(kept).toHaveLength(401);
  expect(kept.slice(0, 2)).toEqual(['p|x|0,0', 'p|x|2,0']);
});

test('a win is sorted before the claim of the same moment', () => {
  const rows = [row('lost', 5, 'lost'), row('claim', 7, 'claim'), row('quiz', 7), row('battle', 7, 'battle')];
  expect(rows.toSorted(sorrend).map(({ id }) => id)).toEqual(['lost', 'quiz', 'battle', 'claim']);
});
