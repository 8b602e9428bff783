import { afterEach, expect, test, vi } from 'vitest';
import { fakeServer } from '../foundation/testing/fakeserver';
import { conquer, MILL, mill, startChronicle, wins } from '../game/chronicle/testing';

afterEach(() => void vi.unstubAllGlobals());

test('a place that a rival took and guards meanwhile isn’t won for its old price', async () => {
  const { chronicle } = await startChronicle();
  const now = Date.now();
  const [taken, until] = [now - 60_000, now + 86_400_000].map((at) => new Date(at).toISOString());
  const { lon, lat } = mill;
  const owned = { key: MILL, owner: 'Bors', owned_since: taken, claims: 1, lon, lat };
  const place = { key: MILL, guards: { active: true, n: 3, until } };
  fakeServer(({ url }) => [200, url.includes('/area') ? { places: [owned] } : { place }]);

  for (const kind of ['quiz', 'riddle'] as const) chronicle.record(mill, { kind }, now - 90_000);
  expect(chronicle.siegeState(mill).leftBy).toEqual(wins(0, 1, 0));
  const { refreshHolder } = await import('./refreshholder');
  await refreshHolder(mill);
  expect(chronicle.record(mill, { kind: 'battle' }, now).claimedNow).toBe(false);
  expect(chronicle.siegeState(mill)).toMatchObject({ owner: 'Bors', leftBy: wins(2, 1, 2) });
});

test('an answer that was asked for before a place was lost doesn’t tell who has it since', async () => {
  const device = await startChronicle();
  const { chronicle } = device;
  const now = Date.now();
  conquer(device, mill, now - 90_000);
  const before = { ...mill, key: MILL, owner: 'Csaba', owned_since: new Date(now - 99_000).toISOString(), claims: 1 };
  fakeServer(() => {
    chronicle.adoptServerState(MILL, { status: 'lost', owner: 'Bors' }, now);
    return [200, { places: [before] }];
  });
  const { refreshHolder } = await import('./refreshholder');
  await refreshHolder(mill);
  expect(chronicle.ownerOf(mill)?.name).toBe('Bors');
  await refreshHolder(mill);
  expect(chronicle.ownerOf(mill)?.name).toBe('Csaba');
});
