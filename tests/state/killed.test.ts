/*
 * Plays one device against a listening server and twice puts it back to an older copy of its
 * storage. Each win adds a different power of ten to coins, items and guard pool, so the digits of
 * a sum show which win is missing or was counted twice. The network stays cut from each kill until
 * the next meeting with the server.
 */
import type { AddressInfo } from 'node:net';
import { afterAll, expect, test } from 'vitest';
import { signUp, testServer } from '../../server/testing';
import type { ProgressAnswer } from '../../src/foundation/client/wire';
import { fakeStore } from '../../src/foundation/testing/fakestore';
import { separateDevices, startDevice } from './device';

const { app, clock } = testServer();
afterAll(() => app.close());
const network = fetch;

test('a browser that is killed and forgets its last minute pays nothing twice, and loses nothing won since', async () => {
  await app.listen({ host: '127.0.0.1', port: 0 });
  const address = `http://127.0.0.1:${(app.server.address() as AddressInfo).port}`;
  const store = fakeStore();
  let isOnline = true;
  const around = {
    localStorage: store,
    fetch: (url: string, init: RequestInit) => (isOnline ? network(url, init) : Promise.reject(new TypeError('none'))),
    aheadMs: 0,
  };
  separateDevices(() => clock.now);
  const session = await signUp({ app }, 'Ilka');
  const device = await startDevice(address, around);

  const win = (n: number) =>
    device.run(({ player, bag, guards }) => {
      player.addCoins(n);
      bag.add('makk', n);
      guards.addPool(n);
    });
  const takeGift = () => device.run(({ player }) => player.claimDaily().n);
  const save = () => device.run(({ engine }) => engine.push());
  const meetServer = () => {
    isOnline = true;
    return device.run(({ engine, events }) => (events.announce('kestrine:auth'), engine.idle()));
  };
  /** Kills the browser and starts it again without a network, with only this data on the disk. */
  async function dieWith(disk: [string, string][]) {
    isOnline = false;
    // Keys written after the copy was taken must go too, or the device would remember more than
    // that copy.
    store.clear();
    for (const [key, value] of disk) store.setItem(key, value);
    await device.restart();
    await device.run(({ engine }) => engine.idle());
  }

  device.run(({ auth }) => auth.accept({ status: 200, data: session }));
  await meetServer();
  const { coins } = device.run(({ player }) => player);
  win(1);
  // Copied before the save, so this disk knows neither the server's answer nor the win of 10 and
  // the gift.
  const first = [...store.entries];
  await save();
  win(10);
  const gift = takeGift();
  await save();

  await dieWith(first);
  win(100);
  expect(takeGift()).toBe(gift);
  // Still offline since the kill, so the wins of 100 and 1000 can't reach the server before the
  // next meeting.
  await save();
  win(1000);
  const second = [...store.entries];
  await meetServer();

  await dieWith(second);
  win(10_000);
  await meetServer();
  const saved = await app.inject({ url: '/me/progress', headers: session.headers });
  const { sums } = saved.json<ProgressAnswer>();
  // The gift was claimed twice but counts once; the wins give 1 + 10 + 100 + 1000 + 10,000 =
  // 11,111.
  const total = { coins: coins + gift + 11_111, hired: 11_111 };
  expect(sums).toMatchObject({ purse: total, items: { makk: 11_111 } });
  expect(device.run(({ player, guards }) => [player.coins, guards.pool()])).toEqual(Object.values(total));
});
