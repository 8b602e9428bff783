import type { AddressInfo } from 'node:net';
import { isDeepStrictEqual } from 'node:util';
import { openSession } from '../../server/accounts/sessions';
import { createAccount, reload, type Account } from '../../server/accounts/store';
import { claimPlace, holdingsOf } from '../../server/places/holdings';
import { standingGuards } from '../../server/places/rules';
import { sumsOf } from '../../server/players/sums';
import { testServer } from '../../server/testing';
import type { ProgressBundle } from '../../src/foundation/client/wire';
import { rng } from '../../src/foundation/rng';
import { fakeStore } from '../../src/foundation/testing/fakestore';
import { separateDevices, startDevice } from './device';
import { COINS, configure, countsOf, earnedBy, sumUp, type Earned } from './earned';
import { CHOICES, pick, PLACES, PLAYS, stateOf, TRADES, writtenOf, type Draw } from './plays';
import { cutHealth, noteHealth, waitUntilIdle, restart, type Side } from './side';

/** What happened in one of the player's games. */
interface Deed<T> {
  game: string;
  side: Side;
  what: T;
}

/** A random course of play on two devices, the same one for the same seed, and what the test knows about it. */
interface History {
  draw: Draw;
  player: Account;
  /** While it's calm, no answer is lost or late. */
  calm: boolean;
  /** What happened, to be read when something went wrong. */
  story: string[];
  /** The game that the server holds, by the id of the wipe that began it; empty for the first one. */
  game: string;
  /** Every row and message that the game wrote. */
  written: Deed<string>[];
  /** What was earned and spent. */
  earned: Deed<Earned>[];
  rivals: Account[];
  /** What must not happen. */
  faults: string[];
  /** Something that happens after some more answers, in the middle of an exchange with the server. */
  interruption?: { after: number; act: () => void };
}

/** What the server's routes for tests can do to an answer. */
const MISHAPS = [{ drop: 'before' }, { drop: 'after' }, { status: 503 }, { delayMs: 2 }];

const HOUR = 3_600_000;
/** How far the tablet's clock runs ahead. */
const FAST = 60_000;
const network = fetch;

/** A server and two devices, on which one player after the other lives through a history. */
export async function openWorld() {
  const { app, game, clock } = testServer();
  await app.listen({ host: '127.0.0.1', port: 0 });
  const address = `http://127.0.0.1:${(app.server.address() as AddressInfo).port}`;
  const stores = [fakeStore(), fakeStore()] as const;
  separateDevices(() => clock.now);
  let history: History;

  async function newSide(name: string, localStorage: Storage, aheadMs: number): Promise<Side> {
    let last: Promise<unknown> = Promise.resolve();
    const fetch = (url: string, init: RequestInit) => {
      if (!side.online) return Promise.reject(new TypeError('There is no network.'));
      // One request after the other, so that a history always goes the same way.
      side.asking += 1;
      const answer = last.then(() => send(side, url, init)).finally(() => (side.asking -= 1));
      last = answer.catch(() => undefined);
      return answer;
    };
    const side = { name, online: false, asking: 0, game: '' } as Side;
    side.device = await startDevice(address, { localStorage, fetch, aheadMs, configure });
    return side;
  }
  const sides = [await newSide('phone', stores[0], 0), await newSide('tablet', stores[1], FAST)];

  async function send(side: Side, url: string, init: RequestInit): Promise<Response> {
    const { draw, story } = history;
    const { pathname: path, searchParams } = new URL(url);
    if (!history.calm && draw(10) === 0) {
      const mishap = pick(MISHAPS, draw);
      story.push(`${side.name} asks ${path}: ${JSON.stringify(mishap)}`);
      await app.inject({ method: 'POST', url: '/test/next', payload: { path, ...mishap } });
    }
    const [answer] = await Promise.allSettled([network(url, init)]);
    const { game: heldGame } = history;
    if (path === '/me/data') noteWipe(searchParams.get('id') ?? '');
    if (!history.calm && draw(10) === 0) {
      story.push(`${side.name} waits for ${path}, and meanwhile:`);
      for (let n = draw(3); n >= 0; n--) await play(pick(sides, draw), pick([CHOICES, TRADES], draw));
      if (draw(6) === 0) void startOver(side);
      if (draw(6) === 0) {
        await restart(side);
        throw new Error('The page that asked is closed.');
      }
      const other = pick(sides, draw);
      if (!other.online) await (draw(4) === 0 ? rename(other) : signIn(other));
    }
    interrupt();
    if (answer.status === 'rejected') throw answer.reason;
    // The device takes no more answers for a game that the player has wiped meanwhile.
    const isCurrent = side.device.run(({ syncState }) => syncState().owed[history.player.id]) === undefined;
    if (path === '/me/progress' && answer.value.ok && isCurrent) {
      if (side.game !== heldGame) Object.assign(side, { game: heldGame, health: undefined });
      else if (init.method === 'PUT') {
        const { hp } = JSON.parse(init.body as string) as ProgressBundle;
        if (side.health === hp) delete side.health;
      }
    }
    return answer.value;
  }

  /** Notes that the server holds the game that this wipe began, if the wipe was carried out and not only requested. */
  function noteWipe(id: string): void {
    const sql = 'SELECT id FROM wipes WHERE account = ? ORDER BY n DESC LIMIT 1';
    const latest = game.db.get<{ id: string }>(sql, [history.player.id])?.id;
    if (latest === id) history.game = id;
  }

  function interrupt(): void {
    const { interruption } = history;
    if (!interruption || interruption.after-- > 0) return;
    delete history.interruption;
    interruption.act();
  }

  /** The player starts over. This waits for the exchange under way, so nothing in that exchange may wait for this. */
  async function startOver(side: Side): Promise<void> {
    // While nobody is signed in, the game has no button for this.
    if (!side.device.run(({ auth }) => auth.isLoggedIn())) return;
    history.story.push(`${side.name}: the player starts over`);
    const { player } = history;
    const isDone = side.device.run(({ wipeGame }) => wipeGame());
    const { [player.id]: id = '' } = side.device.run(({ syncState }) => syncState().owed);
    Object.assign(side, { game: id, health: undefined });
    if ((await isDone) && !game.db.get('SELECT n FROM wipes WHERE id = ?', [side.game])) {
      history.faults.push(`The server deleted nothing, but the ${side.name} said so.`);
    }
  }

  /** Signs in; that ends the account's session on the other device. */
  function enter(side: Side, account: Account): void {
    history.story.push(`${side.name} meets the server as ${account.name}`);
    side.device.run(({ auth, events }) => {
      auth.accept({ status: 200, data: openSession(game, reload(game, account.id)) });
      events.announce('kestrine:auth');
    });
  }

  /** Goes online for a while. */
  async function signIn(side: Side, account = history.player): Promise<void> {
    await waitUntilIdle(side);
    // Two pictures that reached the server at the same moment could not be told apart by their time.
    clock.now += 1;
    side.online = true;
    enter(side, account);
    await waitUntilIdle(side);
    side.online = false;
  }

  async function visit(side: Side): Promise<void> {
    await signIn(side);
    cutHealth(side);
    const { health } = side;
    const now = side.device.run(({ player }) => player.hp);
    if (health && health !== now) history.faults.push(`health on the ${side.name}: ${health} became ${now}`);
  }

  async function play(side: Side, choices = CHOICES): Promise<void> {
    const { draw, story, written, earned } = history;
    const { device } = side;
    clock.now += pick([10, 1000, 17_000, 5 * HOUR], draw);
    const look = () => device.run((game) => ({ hp: game.player.hp, counts: countsOf(game), rows: writtenOf(game) }));
    cutHealth(side);
    const before = look();
    const [name, act] = pick(choices, draw);
    device.run((game) => act(game, draw));
    // The message of a new level is written a moment later.
    await Promise.resolve();
    const { hp, counts, rows } = look();
    const gained = device.run((game) => earnedBy(name, game, before.counts));
    story.push(`${side.name}: ${name} ${JSON.stringify({ hp, ...counts })}`);
    const deed = { game: side.game, side };
    written.push(...rows.filter((row) => !before.rows.includes(row)).map((what) => ({ ...deed, what })));
    if (hp !== before.hp) noteHealth(side, hp);
    earned.push({ ...deed, what: { device: side.name, ...gained } });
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

  /** A friend signs in while the player's game is on its way, and plays on the device for a while. */
  async function lend(side: Side): Promise<void> {
    history.calm = true;
    await visit(side);
    const friend = newPlayer('Kata');
    history.interruption = { after: history.draw(12), act: () => enter(side, friend) };
    await signIn(side);
    await signIn(side, friend);
    expectNothingOf(friend);
    side.device.run((game) => {
      for (const act of [PLAYS.conquer, PLAYS.earn, PLAYS.find, PLAYS.hire]) act(game, history.draw);
    });
    await signIn(side, friend);
    await visit(side);
    history.calm = false;
  }

  function expectNothingOf({ id, name }: Account): void {
    const tables = ['chronicle', 'inbox', 'bags'];
    const rows = tables.flatMap((table) => game.db.all(`SELECT * FROM ${table} WHERE account = ?`, [id]));
    const { state = '{}' } = game.db.get<{ state: string }>('SELECT state FROM progress WHERE account = ?', [id]) ?? {};
    const { xp, coins, eagle } = JSON.parse(state) as Record<string, number>;
    if (rows.length === 0 && isDeepStrictEqual([xp, coins, eagle], [0, COINS, 0])) return;
    history.faults.push(`${name} has what was the player's: ${state} ${JSON.stringify(rows)}`);
  }

  const steps: ((side: Side) => Promise<void> | void)[] = [
    ...Array<typeof visit>(16).fill((side) => play(side)),
    ...Array<typeof visit>(16).fill((side) => play(side, TRADES)),
    ...Array<typeof visit>(6).fill(visit),
    ...Array<typeof restart>(3).fill(restart),
    ...Array<typeof rob>(3).fill(rob),
    disguise,
    rename,
    lend,
    startOver,
  ];

  /**
   * What each device holds in the end. Both are read at the later clock's time: around midnight the other clock is a
   * day behind.
   */
  const ends = () => sides.map(({ device }) => device.run((game) => stateOf(game, clock.now + FAST)));

  /** The player's places and how many mercenaries guard them, as the server has them. */
  const held = () =>
    holdingsOf(game, history.player.id)
      .map(({ name, guards, guarded_until: until }) => {
        return `${name}, guards: ${standingGuards(guards, until, clock.now + FAST).n}`;
      })
      .toSorted();

  /** The server's values of everything that adds up over the devices. */
  function saved() {
    const { id } = history.player;
    const { state = '' } = game.db.get<{ state: string }>('SELECT state FROM progress WHERE account = ?', [id]) ?? {};
    const { purse, items, spent } = sumsOf(game, id, JSON.parse(state) as ProgressBundle);
    const held = (item: string) => (items[item] ?? 0) - (spent[item] ?? 0);
    const { coins, elixir } = purse;
    return { coins, elixir, pool: purse.hired - purse.spent, makk: held('makk'), ponty: held('ponty') };
  }

  /** One player's history, different for every seed. It ends when both devices have met the server undisturbed. */
  async function live(seed: number) {
    const random = rng(seed);
    const draw = (n: number) => Math.floor(random() * n);
    clock.now += 24 * HOUR;
    const nothing = { story: [], written: [], earned: [], rivals: [], faults: [] };
    history = { draw, player: newPlayer('Ilka'), calm: true, game: '', ...nothing };
    for (const side of sides) {
      Object.assign(side, { game: '', health: undefined });
      await visit(side);
    }

    history.calm = false;
    for (let n = 4 + draw(20); n > 0; n--) await pick(steps, draw)(pick(sides, draw));

    history.calm = true;
    // What one device saves reaches the other only at its next visit.
    for (let round = 0; round < 6; round++) {
      for (const side of sides) {
        // After a restart a device has only what it has stored.
        await side.device.restart();
        await visit(side);
      }
      if (isDeepStrictEqual(ends()[0], ends()[1])) break;
    }
    const written = history.written.filter((deed) => deed.game === history.game).map(({ what }) => what);
    const sums = [...sides.map(({ device }) => device.run(countsOf)), saved()];
    const earned = sumUp(history.earned.filter((deed) => deed.game === history.game).map(({ what }) => what));
    return { story: history.story, faults: history.faults, ends: ends(), held: held(), written, earned, sums };
  }

  return { live, close: () => app.close() };
}
