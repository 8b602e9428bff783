import { today } from '../../src/foundation/day';
import { fajtakItt } from '../../src/game/chronicle/siege';
import type { Game } from './device';

export const PLACES = [0, 1].map((n) => ({ type: 'castle', name: `Keep ${n}`, lon: 19 + n / 10, lat: 47.5 }));
/** The same places where a new edition of the map draws them. */
const MOVED = PLACES.map((place) => ({ ...place, lon: place.lon + 1e-4 }));
const TRIALS = [...fajtakItt('castle')];
const BOARD = { key: 'b|19,47', name: '', cat: 'townhall', lon: 19, lat: 47 };

/** A whole number below `n`. */
export type Draw = (n: number) => number;

export const pick = <T>(list: readonly T[], draw: Draw): T => list.at(draw(list.length)) as T;

type Play = (game: Game, draw: Draw) => unknown;

/** What can be done without a network. */
export const PLAYS = {
  win: ({ chronicle }, draw) => chronicle.record(pick(PLACES, draw), { kind: pick(TRIALS, draw) }),
  conquer: ({ chronicle }, draw) => {
    const place = pick(PLACES, draw);
    if (!chronicle.isMine(place)) for (const kind of TRIALS) chronicle.record(place, { kind });
  },
  lose: ({ chronicle }) => chronicle.releaseOne(),
  learn: ({ player }, draw) => player.addXp(90 * draw(5), 'quiz'),
  greet: ({ player }) => player.claimDaily(),
  die: ({ player }) => player.die(),
  earn: ({ player }, draw) => player.addCoins(1 + draw(9)),
  spend: ({ player }, draw) => player.spendCoins(1 + draw(9)),
  drink: ({ player }, draw) => player.spendElixir(1 + draw(9)),
  suffer: ({ player }, draw) => player.damage(1 + draw(9)),
  find: ({ bag }, draw) => bag.add(pick(['makk', 'ponty'], draw), 1 + draw(3)),
  sell: ({ bag }) => bag.sell('makk'),
  see: ({ eagle }) => eagle.add(),
  face: ({ avatar }, draw) => avatar.setBuiltIn(pick(['farkas', 'bagoly'], draw)),
  hire: ({ guards }, draw) => guards.addPool(1 + draw(9)),
  guard: ({ chronicle, guards }, draw) => {
    guards.addPool(4);
    for (const { key } of chronicle.myPlaces()) guards.station(key, 1 + draw(2), 1 + draw(2));
  },
  move: ({ chronicle, moveHolding }, draw) => {
    const n = draw(PLACES.length);
    const [from, to] = draw(3) === 0 ? [MOVED, PLACES] : [PLACES, MOVED];
    const place = to[n];
    if (place) moveHolding(chronicle.poiKey(from[n]), { key: chronicle.poiKey(place), ...place });
  },
  take: ({ missions }, draw) => {
    const id = `${BOARD.key}|${today()}|${draw(1000)}`;
    missions.accept({ id, kind: 'forage', n: 3, coins: 5, xp: 10 }, BOARD);
  },
  forage: ({ missions }) => missions.jel('forage', { n: 2 }),
  give: ({ missions }) => missions.drop(),
} satisfies Record<string, Play>;

/** Conquests and guards are drawn more often than the rest, since most can go wrong with them. */
export const CHOICES = [
  ...Object.entries(PLAYS),
  ...Object.entries(PLAYS).map(() => ['conquer', PLAYS.conquer] as const),
  ...Array.from({ length: 6 }, () => ['guard', PLAYS.guard] as const),
];

/** Some plays that earn or spend something. They happen on both devices side by side. */
export const TRADES = Object.entries(PLAYS).filter(([name]) =>
  ['learn', 'greet', 'earn', 'spend', 'drink', 'find', 'sell', 'hire', 'die'].includes(name),
);

/**
 * The rows and messages that must be on every device exactly once. The server's own messages are left out, since they
 * come and go with rivals.
 */
export const writtenOf = ({ chronicle, messages }: Game): string[] => [
  // Claims from the server are told apart by time and place, so that one which comes twice is found.
  ...chronicle.exportAll().map(({ id, at, kind, won, place }) => {
    return kind === 'claim' && !won ? `${at} ${place}` : `${id} ${kind}`;
  }),
  ...messages
    .exportAll()
    .filter(({ key }) => key !== 'msg.lost' && key !== 'msg.taken')
    .map(({ at, key, params }) => `${at} ${key} ${JSON.stringify(params)}`),
];

/** All that two devices of one player must agree on at the time `now`. */
export function stateOf(game: Game, now: number) {
  const { player, chronicle, guards, missions, bag, eagle, avatar } = game;
  return {
    player: player.snapshot(),
    pool: guards.pool(),
    missions: missions.state(now),
    bag: bag.snapshot(),
    eagle: eagle.until(),
    face: avatar.avatarUrl(),
    places: [...PLACES, ...MOVED].map((place) => {
      const { owner, haveBy } = chronicle.siegeState(place, now);
      const { n = 0, until = 0 } = guards.guardsAt(chronicle.poiKey(place), now) ?? {};
      return { owner, haveBy, n, until };
    }),
    mine: chronicle
      .myPlaces()
      .map(({ key, name }) => `${name}, guards: ${guards.guardsAt(key, now)?.n ?? 0}`)
      .toSorted(),
    written: writtenOf(game).toSorted(),
  };
}
