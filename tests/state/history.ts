import type { AddressInfo } from 'node:net';
import { isDeepStrictEqual } from 'node:util';
import { openSession } from '../../server/accounts/sessions';
import { createAccount, reload, type Account } from '../../server/accounts/store';
import { claimPlace, holdingsOf } from '../../server/places/holdings';
import { testServer } from '../../server/testing';
import type { Stocks } from '../../src/foundation/client/wire';
import { rng } from '../../src/foundation/rng';
import { fakeStore } from '../../src/foundation/testing/fakestore';
import { separateDevices, startDevice, type Device, type Game } from './device';
import { CHOICES, pick, PLACES, PLAYS, stateOf, writtenOf, type Draw } from './plays';
import { exchange, noMemory, STOCKS, type Memory } from './transfer';

/** One of the player's devices. */
interface Side {
  name: string;
  device: Device;
  memory: Memory;
  online: boolean;
  /** What the player changed here and the server hasn't confirmed: nothing else may change it. */
  changed: Partial<Stocks>;
}

interface History {
  draw: Draw;
  player: Account;
  /** While it's calm, no answer is lost or late. */
  calm: boolean;
  /** What happened, to be read when something went wrong. */
  story: string[];
  /** Every row and message that the game wrote. */
  written: string[];
  rivals: Account[];
  /** Changes that got lost. */
  undone: string[];
  /** The last change of coins and elixir by device. */
  left: Record<'coins' | 'elixir', Map<Side, number>>;
}

/** What the server's control door can do to an answer. */
const MISHAPS = [{ drop: 'before' }, { drop: 'after' }, { status: 503 }, { delayMs: 2 }];

const HOUR = 3_600_000;
/** By so much the tablet's clock runs ahead. */
const FAST = 60_000;
const network = fetch;

const stocksOf = ({ player: { coins, elixir, hp } }: Game): Stocks => ({ coins, elixir, hp });

const restart = ({ device }: Side) => device.restart();

/** A level lost may have cut the health. */
function cutHealth({ changed, device, memory }: Side): void {
  const max = device.run(({ player }) => player.max);
  if (!changed.hp || changed.hp <= max) return;
  changed.hp = max;
  // Back at the agreed value nothing counts as changed.
  if (max === memory.agreed.hp) delete changed.hp;
}

/** A server and two devices, on which one player after the other lives through a history. */
export async function openWorld() {
  const { app, game, clock } = testServer();
  await app.listen({ host: '127.0.0.1', port: 0 });
  const address = `http://127.0.0.1:${(app.server.address() as AddressInfo).port}`;
  const stores = [fakeStore(), fakeStore()] as const;
  separateDevices(() => clock.now);
  let history: History;

  async function newSide(name: string, localStorage: Storage, fast: number): Promise<Side> {
    let last: Promise<unknown> = Promise.resolve();
    const fetch = (url: string, init: RequestInit) => {
      if (!side.online) return Promise.reject(new TypeError('There is no network.'));
      // One request after the other, so that a history always goes the same way.
      const answer = last.then(() => send(side, url, init));
      last = answer.catch(() => undefined);
      return answer;
    };
    const device = await startDevice(address, { localStorage, fetch, fast });
    const side: Side = { name, device, memory: noMemory(), online: false, changed: {} };
    return side;
  }
  const sides = [await newSide('phone', stores[0], 0), await newSide('tablet', stores[1], FAST)];

  async function send(side: Side, url: string, init: RequestInit): Promise<Response> {
    const { draw, story } = history;
    const path = new URL(url).pathname;
    if (!history.calm && draw(10) === 0) {
      const mishap = pick(MISHAPS, draw);
      story.push(`${side.name} asks ${path}: ${JSON.stringify(mishap)}`);
      await app.inject({ method: 'POST', url: '/test/next', payload: { path, ...mishap } });
    }
    const [answer] = await Promise.allSettled([network(url, init)]);
    if (!history.calm && draw(10) === 0) {
      story.push(`${side.name} waits for ${path}, and meanwhile:`);
      for (let n = draw(3); n >= 0; n--) await play(pick(sides, draw));
      const other = pick(sides, draw);
      if (!other.online) await (draw(4) === 0 ? rename(other) : signIn(other));
    }
    if (answer.status === 'rejected') throw answer.reason;
    if (path === '/me/progress' && init.method === 'PUT' && answer.value.ok) {
      const saved = JSON.parse(init.body as string) as Stocks;
      for (const name of STOCKS) if (side.changed[name] === saved[name]) delete side.changed[name];
    }
    return answer.value;
  }

  /** Goes online for a while; that ends the account's session on the other device. */
  async function signIn(side: Side, account = history.player): Promise<void> {
    history.story.push(`${side.name} meets the server as ${account.name}`);
    side.online = true;
    side.device.run(({ auth }) => auth.accept({ status: 200, data: openSession(game, reload(game, account.id)) }));
    await exchange(side.device, side.memory);
    side.online = false;
  }

  async function visit(side: Side): Promise<void> {
    await signIn(side);
    const { changed, device } = side;
    cutHealth(side);
    const now = device.run(stocksOf);
    for (const name of STOCKS) {
      if (changed[name] === undefined || changed[name] === now[name]) continue;
      history.undone.push(`${name} on the ${side.name}: ${changed[name]} became ${now[name]}`);
    }
  }

  async function play(side: Side): Promise<void> {
    const { draw, story, written, left } = history;
    const { device, changed, memory } = side;
    clock.now += pick([10, 1000, 17_000, 5 * HOUR], draw);
    const look = () => device.run((game) => ({ stocks: stocksOf(game), rows: writtenOf(game) }));
    cutHealth(side);
    const before = look();
    const [name, act] = pick(CHOICES, draw);
    device.run((game) => act(game, draw));
    // The message of a new level is written a moment later.
    await Promise.resolve();
    const { stocks, rows } = look();
    story.push(`${side.name}: ${name} ${JSON.stringify(stocks)}`);
    written.push(...rows.filter((row) => !before.rows.includes(row)));
    for (const name of STOCKS) {
      if (stocks[name] === before.stocks[name]) continue;
      // Back at the agreed value nothing counts as changed.
      if (stocks[name] === memory.agreed[name]) delete changed[name];
      else changed[name] = stocks[name];
      if (name !== 'hp') left[name].set(side, stocks[name]);
    }
  }

  let people = 0;
  const newName = (first: string) => `${first} ${(people += 1)}`;

  function newPlayer(first: string): Account {
    const name = newName(first);
    return createAccount(game, { name, email: name, lang: 'en', terms: '', verified: true });
  }

  /** Another player takes a place. */
  function rob({ device }: Side): void {
    const place = pick(PLACES, history.draw);
    const rival = newPlayer('Bors');
    history.rivals.push(rival);
    history.story.push(`${rival.name} takes ${place.name}`);
    clock.now += 2;
    claimPlace(game, rival, { key: device.run(({ chronicle }) => chronicle.poiKey(place)), ...place }, clock.now);
    clock.now += 1;
  }

  /** A rival takes another name. */
  function disguise(): void {
    const rival = pick(history.rivals, history.draw);
    const name = newName('Berta');
    history.story.push(`${rival?.name} is ${name} now`);
    if (rival) game.db.run('UPDATE accounts SET name = ? WHERE id = ?', [name, rival.id]);
  }

  async function rename(side: Side): Promise<void> {
    history.calm = true;
    await visit(side);
    const name = newName('Ilona');
    history.story.push(`${side.name}: the player is ${name}`);
    side.online = true;
    await side.device.run(async ({ api, player }) => {
      await api.call('/me/name', { method: 'PUT', body: { name } });
      player.setName(name);
    });
    side.online = false;
    history.calm = false;
  }

  /** A friend plays on the device for a while. */
  async function lend(side: Side): Promise<void> {
    history.calm = true;
    await visit(side);
    const friend = newPlayer('Kata');
    await signIn(side, friend);
    side.device.run((game) => {
      for (const act of [PLAYS.conquer, PLAYS.earn, PLAYS.find, PLAYS.hire]) act(game, history.draw);
    });
    await signIn(side, friend);
    await visit(side);
    history.calm = false;
  }

  const steps: ((side: Side) => Promise<void> | void)[] = [
    ...Array<typeof play>(16).fill(play),
    ...Array<typeof visit>(6).fill(visit),
    ...Array<typeof restart>(3).fill(restart),
    ...Array<typeof rob>(3).fill(rob),
    disguise,
    rename,
    lend,
  ];

  /** What each device holds in the end, by the later clock: at midnight the other's is a day behind. */
  const ends = () => sides.map(({ device }) => device.run((game) => stateOf(game, clock.now + FAST)));

  /** The places that are the player's, by the server's word. */
  const held = () =>
    holdingsOf(game, history.player.id)
      .map(({ name }) => name)
      .toSorted();

  /** One player's history, different for every seed; it ends when both devices have met the server in peace. */
  async function live(seed: number) {
    const random = rng(seed);
    const draw = (n: number) => Math.floor(random() * n);
    const left = { coins: new Map<Side, number>(), elixir: new Map<Side, number>() };
    clock.now += 24 * HOUR;
    history = { draw, player: newPlayer('Ilka'), calm: true, story: [], written: [], undone: [], rivals: [], left };
    for (const side of sides) {
      side.changed = {};
      await visit(side);
    }

    history.calm = false;
    for (let n = 4 + draw(12); n > 0; n--) await pick(steps, draw)(pick(sides, draw));

    history.calm = true;
    // What one of them hears, the other hears a visit later.
    for (let round = 0; round < 6; round++) {
      for (const side of sides) {
        // A device compares its places with the server's once a run.
        await side.device.restart();
        await visit(side);
      }
      if (isDeepStrictEqual(ends()[0], ends()[1])) break;
    }
    return { ...history, ends: ends(), held: held() };
  }

  return { live, close: () => app.close() };
}
