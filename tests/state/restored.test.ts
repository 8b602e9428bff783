/*
 * Puts a server back to an earlier copy of its data folder while a player's two devices keep what
 * they won since. A place won after the copy exists only on the devices then, so the server has to
 * get it back from them. Wins before and after the swap, on both devices, show that news still
 * travels each way. At the end a third, empty device must read the same places and letters as the
 * other two.
 */
import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { openSession } from '../../server/accounts/sessions';
import { createAccount, reload } from '../../server/accounts/store';
import { holdingsOf } from '../../server/places/holdings';
import { testServer } from '../../server/testing';
import { fakeStore } from '../../src/foundation/testing/fakestore';
import { fajtakItt } from '../../src/game/chronicle/siege';
import { newAddress } from '../address';
import { separateDevices, startDevice, type Device } from './device';

const folder = mkdtempSync(join(tmpdir(), 'kestrine-'));
const [dataFolder, copy] = [join(folder, 'data'), join(folder, 'copy')];
const address = await newAddress();
let server = testServer({ dataFolder });
afterAll(async () => {
  await address.close();
  rmSync(folder, { recursive: true });
});

const HOUR = 3_600_000;
const network = fetch;

/** What the player reads on a device. */
const seenOn = (device: Device) =>
  device.run(({ chronicle, messages }) => ({
    places: chronicle
      .myPlaces()
      .map(({ name }) => name)
      .toSorted(),
    letters: messages
      .list()
      .map(({ key, at }) => `${key} ${at}`)
      .toSorted(),
  }));

test('after an older copy took the place of the server’s data, a player’s devices hear of each other again', async () => {
  const { clock } = server;
  const stores = [fakeStore(), fakeStore(), fakeStore()] as const;
  separateDevices(() => clock.now);
  await address.open(server.app);
  const { id } = createAccount(server.game, {
    name: 'Ilka',
    email: 'ilka@home',
    lang: 'en',
    terms: '',
    verified: true,
  });
  const start = (localStorage: Storage) => startDevice(address.url, { localStorage, fetch: network, aheadMs: 0 });
  const [phone, tablet] = [await start(stores[0]), await start(stores[1])];

  async function meetServer(device: Device): Promise<void> {
    clock.now += HOUR;
    // Opened anew for each meeting, from whichever server runs now: a session made after the copy
    // would be unknown to the restored data.
    const session = openSession(server.game, reload(server.game, id));
    await device.run(({ auth, events, engine }) => {
      auth.accept({ status: 200, data: session });
      events.announce('kestrine:auth');
      return engine.idle();
    });
  }
  async function win(device: Device, name: string): Promise<void> {
    device.run(({ chronicle }) => {
      for (const kind of fajtakItt('castle')) chronicle.record({ type: 'castle', name, lon: 19, lat: 47.5 }, { kind });
    });
    // First the winner's device tells the server, then both hear what is new.
    for (const each of [device, phone, tablet]) await meetServer(each);
  }
  async function restart(change: () => void): Promise<void> {
    // The old server is closed before its files change, and the new one reads the folder only
    // after that.
    await address.close();
    change();
    // Time comes from the first server's clock, so it runs on over a restart and doesn't fall back
    // with the data.
    server = testServer({ dataFolder }, { now: () => clock.now });
    await address.open(server.app);
  }
  await win(phone, 'Old Keep');
  await restart(() => cpSync(dataFolder, copy, { recursive: true }));
  await win(phone, 'Lost Keep');
  await restart(() => {
    // Copying over the folder would merge the two and leave files that are newer than the copy, so
    // it is emptied first.
    rmSync(dataFolder, { recursive: true });
    cpSync(copy, dataFolder, { recursive: true });
  });
  await win(phone, 'New Keep');
  await win(tablet, 'Far Keep');

  // It starts with an empty store and can know the four places only through the server.
  const newcomer = await start(stores[2]);
  await meetServer(newcomer);
  const places = ['Far Keep', 'Lost Keep', 'New Keep', 'Old Keep'];
  expect(
    holdingsOf(server.game, id)
      .map(({ name }) => name)
      .toSorted(),
  ).toEqual(places);
  const now = seenOn(phone);
  expect(now).toMatchObject({ places });
  // A letter that was delivered twice would make the set smaller than the list.
  expect(new Set(now.letters).size).toBe(now.letters.length);
  expect([seenOn(tablet), seenOn(newcomer)]).toEqual([now, now]);
});
