/*
 * One player wins and guards a place before signing up, and another, who never signs in, looks at
 * it through the server. The first report of the guards is refused, so the test can follow the
 * visitor's view from no guards, through their arrival after a restart, to the end of their days.
 * Each look fetches the area and the garrison afresh before it reads the local state.
 */
import type { AddressInfo } from 'node:net';
import { afterAll, expect, test } from 'vitest';
import { signUp, testServer } from '../../server/testing';
import { fakeStore } from '../../src/foundation/testing/fakestore';
import { fajtakItt } from '../../src/game/chronicle/siege';
import { separateDevices, startDevice, type Game } from './device';

const { app, clock } = testServer();
afterAll(() => app.close());

const DAY = 24 * 3_600_000;
const keep = { type: 'castle', name: 'Keep', lon: 19, lat: 47.5 };
const trials = [...fajtakItt(keep.type)];
const network = fetch;

test('a besieger meets the guards of a place until their days are over', async () => {
  await app.listen({ host: '127.0.0.1', port: 0 });
  const address = `http://127.0.0.1:${(app.server.address() as AddressInfo).port}`;
  const stores = [fakeStore(), fakeStore()] as const;
  separateDevices(() => clock.now);
  let refused = 0;
  const watchedFetch = async (url: string, init: RequestInit) => {
    const answer = await network(url, init);
    if (url.endsWith('/places/guards') && !answer.ok) refused += 1;
    return answer;
  };
  const ilka = await startDevice(address, { localStorage: stores[0], fetch: watchedFetch, aheadMs: 0 });
  const bors = await startDevice(address, { localStorage: stores[1], fetch: network, aheadMs: 0 });
  const key = ilka.run(({ chronicle }) => chronicle.poiKey(keep));

  /** What the place's card would show. */
  const look = async ({ chronicle, guards, garrisons, api }: Game) => {
    const area = { minLon: 18.9, minLat: 47.4, maxLon: 19.1, maxLat: 47.6 };
    // Without an answer the area counts as empty. Both requests must be over before the state
    // below is read.
    chronicle.setRemoteArea(area, (await api.placesArea(area)) ?? []);
    await garrisons.askGarrison(keep);
    return { guards: guards.guardsAt(key)?.n, need: chronicle.siegeState(keep).need };
  };

  // Won, guarded and reinforced before the server knows of it.
  ilka.run(({ chronicle, guards }) => {
    for (const kind of trials) chronicle.record(keep, { kind });
    guards.addPool(9);
    guards.station(key, 2, 2);
    // The second group joins the first: 2 + 1 = 3 guards, of the 9 in the pool.
    guards.station(key, 1, 3);
  });
  const session = await signUp({ app }, 'Ilka');
  // The server refuses the first report of the guards, and the page closes before the next.
  await app.inject({ method: 'POST', url: '/test/next', payload: { path: '/places/guards', status: 503 } });
  ilka.run(({ auth, events }) => {
    auth.accept({ status: 200, data: session });
    events.announce('kestrine:auth');
  });
  // Only this device's failed guard reports are counted, so reaching 1 means that the refusal has
  // happened and the page can be closed.
  await expect.poll(() => refused).toBe(1);
  // The win has arrived without its guards: the visitor needs just the place's own trials.
  expect(await bors.run(look)).toEqual({ guards: undefined, need: trials.length });
  await ilka.restart();
  // Polled, since the report goes out again some time after the restart. Each guard adds one trial
  // to the need.
  await expect.poll(() => bors.run(look)).toEqual({ guards: 3, need: trials.length + 3 });

  // Three days outlast both groups, so the need falls back to the bare trials, for the owner's
  // device as well.
  clock.now += 3 * DAY;
  for (const device of [ilka, bors]) expect(await device.run(look)).toEqual({ guards: undefined, need: trials.length });
});
