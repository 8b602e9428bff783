import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { signUp, testServer } from '../../server/testing';
import type { ProgressAnswer } from '../../src/foundation/client/wire';
import { type FakeStore, fakeStore } from '../../src/foundation/testing/fakestore';
import { fajtakItt } from '../../src/game/chronicle/siege';
import { separateDevices, startDevice, type Game } from './device';

const { app, clock } = testServer();
let address: string;
let store: FakeStore;

beforeAll(async () => {
  await app.listen({ host: '127.0.0.1', port: 0 });
  address = `http://127.0.0.1:${(app.server.address() as AddressInfo).port}`;
  store = fakeStore();
  separateDevices(() => clock.now);
});
afterAll(() => app.close());

const network = fetch;
const keep = { type: 'castle', name: 'Keep', lon: 19, lat: 47.5 };

const wealth = ({ player, guards, bag, chronicle, missions, avatar, messages }: Game) => ({
  ...player.snapshot(),
  streak: player.streak?.n,
  guards: guards.pool(),
  oak: bag.count('makk'),
  places: chronicle.myPlaces().map(({ name }) => name),
  rev: missions.load().rev > 0,
  picture: avatar.avatarUrl(),
  messages: messages.list().length,
});

test.each([
  ['xp', /.*/, '1e300'],
  ['coins', /.*/, '1e300'],
  ['coins', /.*/, 'null'],
  ['deaths', /.*/, '3.2e12'],
  ['elixir', /20/, '20.4'],
  ['hp', /.*/, '{'],
  ['dailyStreak', /"n":1/, '"n":1e300'],
  ['eagle', /.*/, '1e300'],
  ['guards', /.*/, '{'],
  ['guards', /"places":{}/, '"places":{"":{"n":1,"until":4e12},"keep":{"n":1e300,"until":4e12}}'],
  ['missions', /"rev":1/, '"rev":1e300'],
  ['missions', /{/, '{"constructor":{"prototype":1},'],
  ['inventory', /"makk":5/, '"makk":1e300'],
  ['chronicle', /.*/, '{'],
  ['chronicle', /"lon":19/, '"lon":999'],
  ['chronicle', /"since":\d+/, '"since":1e300'],
  ['messages', /.*/, '{'],
  ['avatar', /farkas/, '../../x'],
  ['sync', /"wipes":0/, '"wipes":1e300'],
])('"%s", where %s became %s, neither costs the player anything nor ends the saving', async (name, sound, damaged) => {
  clock.now += 100_000;
  const session = await signUp({ app }, `Player${clock.now / 100_000}`);
  const refused: string[] = [];
  const watchedFetch = async (url: string, init: RequestInit) => {
    const answer = await network(url, init);
    if ([400, 422].includes(answer.status)) refused.push(await answer.clone().text());
    return answer;
  };
  const device = await startDevice(address, { localStorage: store, fetch: watchedFetch, aheadMs: 0 });
  await device.run(async (game) => {
    game.auth.accept({ status: 200, data: session });
    game.events.announce('kestrine:auth');
    await game.engine.idle();
    game.player.claimDaily();
    game.player.addXp(40, 'test');
    game.player.setCoins(700);
    game.player.setElixir(20);
    game.player.damage(3);
    game.guards.addPool(4);
    game.bag.add('makk', 5);
    game.missions.save(game.missions.load());
    game.avatar.setBuiltIn('farkas');
    for (const kind of fajtakItt(keep.type)) game.chronicle.record(keep, { kind });
    await game.engine.push(true);
  });
  const before = device.run(wealth);

  const key = `kestrine.${name}`;
  const text = store.getItem(key) ?? '';
  expect(text.replace(sound, damaged)).not.toBe(text);
  store.setItem(key, text.replace(sound, damaged));
  await device.restart();
  await device.run(({ engine }) => engine.idle());
  expect(device.run(wealth)).toEqual(before);

  await device.run(({ player, engine }) => (player.addCoins(7), engine.push()));
  const saved = await app.inject({ url: '/me/progress', headers: session.headers });
  expect(saved.json<ProgressAnswer>().coins).toBe(707);
  expect(refused).toEqual([]);
});
