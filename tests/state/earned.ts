import { utcDate } from '../../src/game/player/daily';
import type { Game, Surroundings } from './device';

type Counts = Record<string, number>;

/** What a play on a device earned and spent. */
export interface Earned {
  device: string;
  counts: Counts;
  /** The occasion of coins that the player's other device may give, too; otherwise empty. */
  gift: string;
}

/** Enough coins for all that the player spends in one history (`history.ts`). */
export const COINS = 500;

export const configure: Surroundings['configure'] = ({ coins, progress: { daily } }) => {
  coins.start = COINS;
  // The daily gift then depends on neither places nor streak, which a device may not know yet.
  daily.perPlace = daily.streak.days = 0;
};

const BEGINS_WITH: Counts = { coins: COINS, elixir: 50, pool: 0, makk: 0, ponty: 0 };

/** The values that add up over the player's devices. */
export const countsOf = ({ player: { coins, elixir }, guards, bag }: Game): Counts => ({
  coins,
  elixir,
  pool: guards.pool(),
  makk: bag.count('makk'),
  ponty: bag.count('ponty'),
});

/** What this play changed since `before`. */
export function earnedBy(play: string, game: Game, before: Counts): Omit<Earned, 'device'> {
  const changes = Object.entries(countsOf(game)).map(([name, n]) => [name, n - (before[name] ?? 0)]);
  const counts = Object.fromEntries(changes) as Counts;
  const { rank } = game.player;
  const occasions: Record<string, string> = {
    greet: utcDate(Date.now()),
    learn: `${rank} after ${game.player.snapshot().deaths} deaths`,
  };
  return { counts, gift: counts.coins ? (occasions[play] ?? '') : '' };
}

/** The totals, except for values that may have run out: there it matters whose change came first. */
export function sumUp(earned: Earned[]): Counts {
  const devices = [...new Set(earned.map(({ device }) => device))];
  const counted = earned.filter(({ gift }, n) => !gift || earned.findIndex((play) => play.gift === gift) === n);
  const sums = Object.entries(BEGINS_WITH).flatMap(([name, begin]) => {
    const total = (plays: Earned[]) => plays.reduce((sum, { counts }) => sum + (counts[name] ?? 0), 0);
    const lowest = devices.map((device) => {
      const own = earned.filter((play) => play.device === device);
      return Math.min(0, ...own.map((_, n) => total(own.slice(0, n + 1))));
    });
    const hasRunOut = begin + lowest.reduce((sum, n) => sum + n, 0) < 0;
    return hasRunOut ? [] : [[name, begin + total(counted)]];
  });
  return Object.fromEntries(sums) as Counts;
}
