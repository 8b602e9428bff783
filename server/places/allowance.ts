import type { Table } from '../core/database';
import type { Game } from '../core/game';

/**
 * Nobody can win a place in less time. Even a player who pays for every journey with elixir, answers at sight and
 * misses no blow needs over 20 seconds: 8 for a battle's countdown and blows, 10 for three questions and a riddle, and
 * the rest for all the taps.
 */
export const LEAST_WIN_MS = 15_000;

/** How many places a new account may win at once. */
const FREE = 3;

/** How many an older account may win at once: a device that was offline for weeks reports up to 500. */
const MOST = 600;

/** Each won place uses up some of the time since the registration: all time before `used_until` is used up. */
export const ALLOWANCE: Table[] = [
  `CREATE TABLE IF NOT EXISTS allowances (
    account TEXT PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
    used_until INTEGER NOT NULL
  ) STRICT`,
];

/** Counts a place that the account wins. False when it can't have won so many yet. */
export function useAllowance(game: Game, account: string): boolean {
  const now = game.now();
  const known = game.db.get<{ at: number }>(
    `SELECT coalesce(used_until, created_at - ?) AS at FROM accounts LEFT JOIN allowances ON account = id WHERE id = ?`,
    [FREE * LEAST_WIN_MS, account],
  );
  // A time in the future was noted while the server's clock ran ahead, and doesn't count.
  const from = known && known.at <= now ? known.at : now - FREE * LEAST_WIN_MS;
  const until = Math.max(from, now - MOST * LEAST_WIN_MS) + LEAST_WIN_MS;
  if (until > now) return false;
  game.db.run(
    `INSERT INTO allowances (account, used_until) VALUES (?, ?)
     ON CONFLICT (account) DO UPDATE SET used_until = excluded.used_until`,
    [account, until],
  );
  return true;
}
