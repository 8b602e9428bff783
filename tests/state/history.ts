import type { AddressInfo } from 'node:net';
import { isDeepStrictEqual } from 'node:util';
import { openSession } from '../../server/accounts/sessions';
import { createAccount, reload, type Account } from '../../server/accounts/store';
import { claimPlace } from '../../server/places/holdings';
import { testServer } from '../../server/testing';
import type { Stocks } from '../../src/foundation/client/wire';
import { rng } from '../../src/foundation/rng';
import { fakeStore } from '../../src/foundation/testing/fakestore';
import { separateDevices, startDevice, type Device, type Game } from './device';
import { pick, PLACES, PLAYS, stateOf, writtenOf, type Draw } from './plays';
import { exchange, noMemory, type Memory } from './transfer';

/** One of the player's devices. */
interface Side {
  name: string;
  device: Device;
  memory: Memory;
  online: boolean;
  /** What the player changed here and the server hasn't confirmed: nothing else may change it. */
  changed: Partial<Stocks>;
}

/** What the server's control door does to an answer. */
const MISHAPS = [{ drop: 'before' }, { drop: 'after' }, { status: 503 }, { delayMs: 2 }];

const DAY = 86_400_000;
const network = fetch;

const STOCKS = ['coins', 'elixir', 'hp'] as const;

const stocksOf = ({ player: { coins, elixir, hp } }: Game): Stocks => ({ coins, elixir, hp });

/** A server and two devices, on which one player after the other lives through a history. */
export async function openWorld() {
  const { app, game, clock } = testServer();
  await app.listen({ host: '127.0.0.1', port: 0 });
  const address = `http://127.0.0.1:${(app.server.address() as AddressInfo).port}`;
  const stores = [fakeStore(), fakeStore()];
  separateDevices(() => clock.now);

  let draw: Draw = () => 0;
  let player: Account;
  /** No answer is lost or late. */
  let calm = true;
  let story: string[] = [];
  /** What the player's devices wrote. */
  let written: string[] = [];
  /** What each device that changed a value left there. */
  const left = { coins: new Map<Side, number>(), elixir: new Map<Side, number>(), hp: new Map<Side, number>() };

  async function send(side: Side, url: string, init: RequestInit): Promise<Response> {
    const path = new URL(url).pathname;
    if (!calm && draw(10) === 0) {
      const mishap = pick(MISHAPS, draw);
      story.push(`${side.name} asks ${path}: ${JSON.stringify(mishap)}`);
      await app.inject({ method: 'POST', url: '/test/next', payload: { path, ...mishap } });
    }
    const [answer] = await Promise.allSettled([network(url, init)]);
    if (!calm && draw(10) === 0) {
      story.push(`${side.name} waits for ${path}, and meanwhile`);
      for (let n = draw(3); n >= 0; n--) await play(pick(sides, draw));
      const other = pick(sides, draw);
      if (!other.online) await meet(other);
    }
    if (answer.status === 'rejected') throw answer.reason;
    if (path === '/me/progress' && init.method === 'PUT' && answer.value.ok) confirm(side, init.body as string);
    return answer.value;
  }

  function confirm({ changed }: Side, body: string): void {
    const sent = JSON.parse(body) as Stocks;
    for (const name of STOCKS) if (changed[name] === sent[name]) delete changed[name];
  }

  async function newSide(name: string, localStorage: Storage, fast: number): Promise<Side> {
    const side = { name, memory: noMemory(), online: false, changed: {} } as Side;
    let last: Promise<unknown> = Promise.resolve();
    const fetch = (url: string, init: RequestInit) => {
      if (!side.online) return Promise.reject(new TypeError('There is no network.'));
      // One request after the other, so that a history always goes the same way.
      const answer = last.then(() => send(side, url, init));
      last = answer.catch(() => undefined);
      return answer;
    };
    side.device = await startDevice(address, { localStorage, fetch, fast });
    return side;
  }
  const sides = [await newSide('phone', stores[0] as Storage, 0), await newSide('tablet', stores[1] as Storage, 60_000)];

  /** Goes online with an account, which ends its session on the other device. */
  async function meet(side: Side, account = player): Promise<void> {
    story.push(`${side.name} meets the server as ${account.name}`);
    side.online = true;
    side.device.run(({ auth }) => auth.accept({ status: 200, data: openSession(game, reload(game, account.id)) }));
    await exchange(side.device, side.memory);
    side.online = false;
  }

  async function play(side: Side): Promise<void> {
    clock.now += pick([10, 1000, 600_000, 5 * 3_600_000], draw);
    const { device, changed } = side;
    const name = pick(Object.keys(PLAYS), draw);
    const [stocks, rows] = device.run((game) => [stocksOf(game), writtenOf(game)] as const);
    device.run((game) => PLAYS[name]?.(game, draw));
    // The message of a new level is written a moment later.
    await Promise.resolve();
    const [after, rowsAfter] = device.run((game) => [stocksOf(game), writtenOf(game)] as const);
    story.push(`${side.name}: ${name} ${JSON.stringify(after)}`);
    for (const name of STOCKS) {
      if (after[name] === stocks[name]) continue;
      changed[name] = after[name];
      left[name].set(side, after[name]);
    }
    written.push(...rowsAfter.filter((row) => !rows.includes(row)));
  }

  const people = (names: string[]) =>
    names.map((name) => createAccount(game, { name, email: name, lang: 'en', terms: '', verified: true }));

  /** One player's history, different for every seed; it ends when both devices have met the server in peace. */
  async function live(seed: number) {
    const random = rng(seed);
    draw = (n) => Math.floor(random() * n);
    const [self, friend, rival] = people(['Ilka', 'Kata', 'Bors'].map((name) => `${name} ${seed}`)) as [
      Account,
      Account,
      Account,
    ];
    player = self;
    story = [];
    written = [];
    for (const name of STOCKS) left[name].clear();
    const undone: string[] = [];
    clock.now += DAY;

    async function visit(side: Side): Promise<void> {
      await meet(side);
      const now = side.device.run(stocksOf);
      for (const [name, value] of Object.entries(side.changed)) {
        if (now[name as keyof Stocks] !== value) undone.push(`${side.name}: ${name} was ${value}`);
      }
    }

    async function inPeace(work: () => Promise<void>): Promise<void> {
      calm = true;
      await work();
      calm = false;
    }

    const steps: ((side: Side) => unknown)[] = [
      ...Array<typeof play>(16).fill(play),
      ...Array<typeof visit>(6).fill(visit),
      ({ device }) => device.restart(),
      // Somebody else takes a place.
      ({ device }) => {
        const place = pick(PLACES, draw);
        const key = device.run(({ chronicle }) => chronicle.poiKey(place));
        story.push(`Bors takes ${place.name}`);
        claimPlace(game, rival, { key, ...place }, clock.now);
      },
      // The player gets a new name.
      (side) =>
        inPeace(async () => {
          await visit(side);
          side.online = true;
          const name = `${pick(['Ilka', 'Ilona', 'Ildi'], draw)} ${seed}`;
          story.push(`${side.name}: the name is ${name}`);
          await side.device.run(async ({ api, player }) => {
            await api.call('/me/name', { method: 'PUT', body: { name } });
            player.setName(name);
          });
          side.online = false;
        }),
      // A friend plays on the device for a while.
      (side) =>
        inPeace(async () => {
          await visit(side);
          await meet(side, friend);
          side.device.run((friends) => {
            for (const name of ['conquer', 'earn', 'find', 'hire']) PLAYS[name]?.(friends, draw);
          });
          await meet(side, friend);
          await visit(side);
        }),
    ];

    await inPeace(async () => {
      for (const side of sides) await visit(side);
    });
    for (let n = 4 + draw(12); n > 0; n--) await pick(steps, draw)(pick(sides, draw));
    const ends = () => sides.map(({ device }) => device.run(stateOf));
    await inPeace(async () => {
      // What one of them hears of last, the other hears a visit later.
      for (let round = 0; round < 3; round++) {
        for (const side of sides) await visit(side);
        if (isDeepStrictEqual(...(ends() as [unknown, unknown]))) break;
      }
    });
    for (const name of ['coins', 'elixir'] as const) {
      const [value, ...others] = left[name].values();
      const end = sides[0]?.device.run(stocksOf)[name];
      if (value !== undefined && others.length === 0 && end !== value) undone.push(`${name} ${value} became ${end}`);
    }
    return { ends: ends(), written, undone, story };
  }

  return { live, close: () => app.close() };
}
