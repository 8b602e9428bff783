/*
 * Checks how a log takes over what others know: rows from the player's other devices, the server's
 * verdict on an owner, and a new name. Each startChronicle call stands for a device with a log of
 * its own, so two devices are played by passing the exportAll rows of one to mergeRemote of the
 * other. The merge tests expect the same rows and owner whatever the order, and no new rows from a
 * repeated merge. The last test covers the sorting of places and the texts of rows.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { ChronicleRow } from './exchange';
import { conquer, mill, MILL, startChronicle } from './testing';

afterEach(() => void vi.unstubAllGlobals());

const DAY = 86_400_000;
const NOW = Date.parse('2026-03-07T10:00:00Z');
const { type, name, lon, lat } = mill;

/**
 * Rows without `from` and `won` are valid input: the merge fills both with an empty string.
 */
const row = (id: string, at: number, kind: string, by = 'Ilka'): ChronicleRow => {
  return { id, at, kind, by, place: MILL, type, name, lon, lat };
};

test.each<[string, ChronicleRow[], string | null, number]>([
  ['the last change decides', [row('b', 9, 'claim', 'Bors'), row('a', 5, 'claim')], 'Bors', 9],
  ['also when the place was lost', [row('a', 5, 'claim'), row('b', 9, 'lost')], null, 0],
  ['of one moment, a loss follows its claim', [row('b', 5, 'lost'), row('a', 5, 'claim')], null, 0],
  ['wins change no owner', [row('a', 5, 'quiz'), row('b', 9, 'battle', 'Bors')], null, 0],
  [
    'a row of an old key belongs here too',
    [{ ...row('a', 5, 'claim'), place: 'Old Mill|windmill|900000,7' }],
    'Ilka',
    5,
  ],
])('rows of other devices: %s', async (_, rows, owner, since) => {
  const { chronicle } = await startChronicle();
  // The extra row has an empty id, so mergeRemote skips it and the result counts the others alone.
  expect(chronicle.mergeRemote([...rows, { ...row('', 1, 'quiz') }])).toBe(rows.length);
  // Without an owner the expected value is null itself, so the 0 in those cases isn't compared.
  expect(chronicle.ownerOf(mill)).toEqual(owner && { name: owner, since });
  expect(chronicle.mergeRemote(rows)).toBe(0);
});

test('two devices that exchange their rows agree, whatever comes first', async () => {
  const device = await startChronicle();
  conquer(device, mill, NOW);
  device.chronicle.releaseOne('penalty', NOW + 5000);
  conquer(device, mill, NOW + 9000);
  const rows = device.chronicle.exportAll();
  // Three wins and a claim, the loss, then again three wins and a claim.
  expect(rows).toHaveLength(9);
  for (const order of [rows, rows.toReversed()]) {
    const { chronicle } = await startChronicle();
    expect(order.map((one) => chronicle.mergeRemote([one]))).toEqual(rows.map(() => 1));
    expect(chronicle.exportAll().map(({ id }) => id)).toEqual(rows.map(({ id }) => id));
    // The merge takes `since` from the claim row, which record() dates 1 ms after the win that
    // completes the siege. The last win is at NOW + 11_000, so the claim is at NOW + 11_001.
    expect(chronicle.myPlaces()).toMatchObject([{ key: MILL, since: NOW + 11_001, claims: 2 }]);
  }
});

// The player's last claim is at 7. Guards posted at 5 belong to an earlier reign and are gone,
// those posted at 10 stay unless the loss at 11 follows.
test.each<[string, number, number | undefined, number]>([
  ['posted after the last claim', 10, undefined, 3],
  ['without a known time', NaN, undefined, 3],
  ['posted before the claim', 5, undefined, 0],
  ['of a place lost since', 10, 11, 0],
])('guards after a merge: %s', async (_, posted, lost, n) => {
  // NaN is falsy, so the spread adds nothing and the garrison has no `at`.
  const garrison = { n: 3, until: Date.now() + DAY, ...(posted && { at: posted }) };
  const { chronicle, guards } = await startChronicle();
  guards.adopt({ pool: 0, places: { [MILL]: garrison } });
  const history = [row('a', 2, 'claim'), row('b', 3, 'claim', 'Bors'), row('c', 7, 'claim')];
  chronicle.mergeRemote(lost ? [...history, row('d', lost, 'lost')] : history);
  expect(guards.guardsAt(MILL)?.n ?? 0).toBe(n);
});

const since = (ms: number) => new Date(ms).toISOString();

// The own claim is at NOW + 2001, and a correction must come after it but not after the present. A
// verdict dated NOW therefore moves up to NOW + 2002, and one dated a day ahead moves back to NOW
// + 10_000. Without `since`, the present counts. "Lost" to the player's own name leaves no rival,
// so it is written as a loss.
test.each([
  ['taken', { status: 'lost', owner: 'Bors', since: since(NOW + 9000) }, { kind: 'claim', by: 'Bors', at: NOW + 9000 }],
  ['taken before the own claim', { status: 'lost', owner: 'Bors', since: since(NOW) }, { by: 'Bors', at: NOW + 2002 }],
  ['taken in the future', { status: 'lost', owner: 'Bors', since: since(NOW + DAY) }, { by: 'Bors', at: NOW + 10_000 }],
  ['taken by oneself', { status: 'lost', owner: 'Ilka' }, { kind: 'lost', by: 'Ilka', at: NOW + 10_000 }],
  ['gone', { status: 'gone' }, { kind: 'lost', by: 'Ilka', at: NOW + 10_000 }],
  ['still mine', { status: 'mine' }, null],
])('the server says: %s', async (_, verdict, event) => {
  const device = await startChronicle();
  conquer(device, mill, NOW);
  const { chronicle } = device;
  expect(chronicle.adoptServerState(MILL, verdict, NOW + 10_000)).toBe(event !== null);
  expect(chronicle.placeEvent(MILL)).toMatchObject(event ?? { kind: 'claim', by: 'Ilka' });
  expect(chronicle.isMine(mill)).toBe(event === null);
  // The log now agrees with the verdict, so a repeat adds no second row.
  if (event) expect(chronicle.adoptServerState(MILL, verdict, NOW + 10_000)).toBe(false);
});

test.each([
  ['taken', { status: 'lost', owner: 'Bors', since: since(NOW + 9000) }],
  ['gone', { status: 'gone', since: since(NOW + 9000) }],
])('two devices that hear of a place %s write it down once', async (_, verdict) => {
  const phone = await startChronicle();
  conquer(phone, mill, NOW);
  const claimed = phone.chronicle.exportAll();
  // Meanwhile the phone, which still shows the place as the player's, records another win there.
  phone.chronicle.record(mill, { kind: 'quiz' }, NOW + 12_000);
  phone.chronicle.adoptServerState(MILL, verdict, NOW + 20_000);
  const rows = phone.chronicle.exportAll();

  const tablet = await startChronicle();
  tablet.chronicle.mergeRemote(claimed);
  // The tablet hears of it 70 seconds later, but the row's id is made from key, kind and the
  // verdict's time, NOW + 9000 on both devices. Only the phone's extra win is then new to the
  // tablet.
  tablet.chronicle.adoptServerState(MILL, verdict, NOW + 90_000);
  expect(tablet.chronicle.mergeRemote(rows)).toBe(1);
  expect(tablet.chronicle.exportAll().map(({ id }) => id)).toEqual(rows.map(({ id }) => id));
  // The win at NOW + 12_000 is later than the change of owner at NOW + 9000, so it counts for the
  // next siege.
  expect(tablet.chronicle.siegeState(mill).have).toBe(1);
});

test('a renamed player keeps the places', async () => {
  const device = await startChronicle();
  const { chronicle, player, store } = device;
  conquer(device, mill, NOW);
  const held = { key: 'x|x|1,2', owner: 'Ilka', owned_since: since(NOW), claims: 1, lon, lat };
  chronicle.setRemoteArea({ minLon: 0, minLat: 0, maxLon: 90, maxLat: 90 }, [held]);
  player.adopt({ name: 'Ilona' });
  expect(chronicle.myPlaces()).toHaveLength(1);
  // The name is already in use. renamePlayer resets its counter first, or the rows rewritten by
  // the rename before could be reported again.
  expect(chronicle.renamePlayer('Ilona')).toBe(0);
  // The three wins and the claim all carry the player's name.
  expect(chronicle.renamePlayer('Ilonka')).toBe(4);
  // The stored owners from the server must follow the new name too, or the player's own place
  // would look like a rival's.
  expect(store.entries.get('kestrine.places.remote')).toContain('"owner":"Ilonka"');

  // A name that can't be stored changes nothing.
  store.full = true;
  player.setName('Ildikó');
  expect(chronicle.isMine(mill)).toBe(true);
  expect([chronicle.renameOwner('Ilonka', 'Ilonka'), chronicle.renameOwner('', 'Bors')]).toEqual([0, 0]);
});

test('places won at the same time are sorted by name; rows have texts', async () => {
  const { chronicle } = await startChronicle();
  const claims = ['Zebra', 'Ábel', 'Bell'].map((name) => ({
    ...row(name, 5, 'claim'),
    name,
    place: `${name}|x|NaN,1`,
  }));
  chronicle.mergeRemote([...claims, { ...row('new', 6, 'claim'), name: 'New', place: 'New|x|NaN,1' }]);
  // The latest claim comes first. The other three tie at 5 and follow the alphabet of the locale;
  // by plain character codes, Á would come after Z.
  expect(chronicle.myPlaces().map(({ name }) => name)).toEqual(['New', 'Ábel', 'Bell', 'Zebra']);
  expect(chronicle.shortDate(new Date(2026, 2, 7).getTime())).toBe('2026. 03. 07.');

  const claim = row('a', 1, 'claim');
  const texts = [
    { ...claim, won: 'battle', foe: 'Bandit' },
    { ...claim, won: 'battle' },
    { ...claim, won: 'quiz' },
    { ...claim, won: 'riddle' },
    { ...claim, won: 'a trial of a later version' },
    row('a', 1, 'lost'),
    row('a', 1, 'quiz'),
    row('a', 1, 'a trial of a later version'),
  ].map(chronicle.entryText);
  // A battle without a foe and an unknown `won` fall back to the plain claim text, an unknown kind
  // of row to the quiz text, so rows with unfamiliar values still get a text.
  expect(texts).toEqual([
    'chronicle.entryClaimFoe',
    'chronicle.entryClaim',
    'chronicle.entryClaimQuiz',
    'chronicle.entryClaimRiddle',
    'chronicle.entryClaim',
    'chronicle.entryLost',
    'chronicle.entryQuiz',
    'chronicle.entryQuiz',
  ]);
});
