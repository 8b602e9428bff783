import type { Table } from '../core/database';
import type { Game } from '../core/game';

/**
 * Nobody wins a place faster. Who answers at sight, taps at once and pays every way with elixir still needs about 30
 * seconds: for a battle of a countdown and half a dozen blows, three questions, a riddle, and the way between them.
 */
export const PLACE_MS = 20_000;

/** A new account may win as many at once. */
const FREE = 3;

/** So many may be due at most. A device that was offline for weeks tells of up to 500 at once. */
const MOST_DUE = 600;

export const ALLOWANCE: Table[] = [
  `CREATE TABLE IF NOT EXISTS allowances (
    account TEXT PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
    -- Up to this moment the account's time is used up by the places that it won.
    used_until INTEGER NOT NULL
  ) STRICT`,
];

/** Counts a place that the account wins. False when it can't have won so many yet. */
export function winInTime(game: Game, account: string): boolean {
  const now = game.now();
  const known = game.db.get<{ at: number }>(
    `SELECT coalesce(used_until, created_at - ?) AS at FROM accounts LEFT JOIN allowances ON account = id WHERE id = ?`,
    [FREE * PLACE_MS, account],
  );
  const until = Math.max(known?.at ?? now, now - MOST_DUE * PLACE_MS) + PLACE_MS;
  if (until > now) return false;
  game.db.run('INSERT OR REPLACE INTO allowances (account, used_until) VALUES (?, ?)', [account, until]);
  return true;
}
