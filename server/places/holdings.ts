import type { HeldPlace } from '../../src/foundation/client/wire';
import { addColumn, type Database, type Table } from '../core/database';
import type { Game, Player } from '../core/game';
import { lossOf, writeMessage } from '../players/inbox';
import { countryAt } from './countries';
import { writeLetter } from './letters';
import { placeName } from './names';
import { judgeClaim, type Reign, type Verdict } from './rules';

const countryOf = ({ lon, lat }: Pick<HeldPlace, 'lon' | 'lat'>) =>
  lon === null || lat === null ? null : countryAt(lon, lat);

/** Earlier servers stored places without their country. */
function addCountries(db: Database): void {
  if (!addColumn(db, 'places', 'country', 'TEXT')) return;
  for (const { key, lon, lat } of db.all<HeldPlace>('SELECT key, lon, lat FROM places')) {
    db.run('UPDATE places SET country = ? WHERE key = ?', [countryOf({ lon, lat }), key]);
  }
}

export const HOLDINGS: Table[] = [
  `CREATE TABLE IF NOT EXISTS places (
    key TEXT PRIMARY KEY,
    type TEXT NOT NULL,
    name TEXT NOT NULL,
    lon REAL,
    lat REAL,
    holder TEXT NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
    released INTEGER NOT NULL DEFAULT 0,
    since INTEGER NOT NULL,
    claimed_at INTEGER NOT NULL,
    claims INTEGER NOT NULL DEFAULT 1,
    guards INTEGER NOT NULL DEFAULT 0,
    guarded_until INTEGER NOT NULL DEFAULT 0,
    country TEXT
  ) STRICT`,
  addCountries,
  // When a player started over, earlier servers only marked the places as released, with a 1. This deletes them, and
  // with them those that a device has released without giving the time.
  'DELETE FROM places WHERE released = 1',
  'CREATE INDEX IF NOT EXISTS places_of_country ON places (country, holder) WHERE released = 0',
  'DROP INDEX IF EXISTS places_by_position',
  'CREATE INDEX IF NOT EXISTS places_of_holder ON places (holder)',
  `CREATE TABLE IF NOT EXISTS sieges (
    place TEXT NOT NULL REFERENCES places (key) ON DELETE CASCADE,
    account TEXT NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
    PRIMARY KEY (place, account)
  ) STRICT`,
  'CREATE INDEX IF NOT EXISTS sieges_of_account ON sieges (account)',
  // Claims dated by clocks that run ahead stay newer than the rival's win that ended them, so each may win only once.
  `CREATE TABLE IF NOT EXISTS early_claims (
    place TEXT NOT NULL,
    account TEXT NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
    claimed_at INTEGER NOT NULL,
    PRIMARY KEY (place, account, claimed_at)
  ) STRICT`,
  'CREATE INDEX IF NOT EXISTS early_claims_of_account ON early_claims (account)',
];

export interface Holding extends HeldPlace, Reign {
  /** The holder's name. */
  owner: string;
  claims: number;
  guards: number;
  guarded_until: number;
}

const HOLDING = 'SELECT places.*, accounts.name AS owner FROM places JOIN accounts ON accounts.id = places.holder';

export const findHolding = (game: Game, key: string) => game.db.get<Holding>(`${HOLDING} WHERE key = ?`, [key]);

export const holdingsOf = (game: Game, account: string) =>
  game.db.all<Holding>(`${HOLDING} WHERE holder = ? AND released = 0`, [account]);

export const isHeldBy = (holding: Holding | undefined, account: string) =>
  holding?.holder === account && holding.released === 0;

interface Loss {
  at: number;
  /** When the rival won the place. */
  lost: number;
  key: 'msg.lost' | 'msg.taken';
  rival: string;
  place: HeldPlace;
}

function tellLoss(game: Game, account: string, { at, lost, key, rival, place }: Loss): void {
  const lang = game.db.get<{ lang: string }>('SELECT lang FROM accounts WHERE id = ?', [account])?.lang ?? 'en';
  writeMessage(game, account, {
    at,
    key,
    params: { name: rival, place: placeName(place, lang) },
    kind: 'bad',
    lon: place.lon,
    lat: place.lat,
    read: false,
    place: place.key,
    lost,
  });
}

function setHolder(game: Game, player: Player, place: HeldPlace, claimedAt: number, now: number): void {
  game.db.run(
    `INSERT INTO places (key, type, name, lon, lat, country, holder, since, claimed_at)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)
     ON CONFLICT (key) DO UPDATE SET type = excluded.type, name = excluded.name, lon = coalesce(excluded.lon, lon),
       lat = coalesce(excluded.lat, lat), country = coalesce(excluded.country, country), holder = excluded.holder,
       since = excluded.since, claimed_at = excluded.claimed_at, released = 0, claims = claims + 1, guards = 0,
       guarded_until = 0`,
    // prettier-ignore
    [
      place.key, place.type, place.name, place.lon, place.lat, countryOf(place), player.id,
      Math.min(claimedAt, now), claimedAt,
    ],
  );
  game.db.run('DELETE FROM sieges WHERE place = ?', [place.key]);
  if (claimedAt > now) {
    const sql = 'INSERT OR IGNORE INTO early_claims (place, account, claimed_at) VALUES (?, ?, ?)';
    game.db.run(sql, [place.key, player.id, claimedAt]);
  }
}

/**
 * Whether this claim has won before. The player's other devices send the time of the claim's row in the chronicle,
 * which is a moment later.
 */
function isRepeated(game: Game, account: string, place: string, claimedAt: number): boolean {
  const sql = 'SELECT place FROM early_claims WHERE place = ? AND account = ? AND claimed_at BETWEEN ? AND ?';
  return game.db.get(sql, [place, account, claimedAt - 999, claimedAt]) !== undefined;
}

/**
 * Gives the place to the player whose win is the latest; the one who loses it is told.
 * `claimedAt` is the time of the win on the player's device. `mayWin` is called before a place is won.
 */
export function claimPlace(
  game: Game,
  player: Player,
  place: HeldPlace,
  claimedAt: number,
  mayWin = () => true,
): Verdict | 'too soon' {
  const before = findHolding(game, place.key);
  // Whoever won the place from the player may have left the game since, or started over. Then the place has no row, or
  // that of somebody who had won it earlier, but whose claim came late.
  const isLost = () => lossOf(game, player.id, place.key, claimedAt) !== undefined;
  const isBeaten = before?.holder !== player.id && (isLost() || isRepeated(game, player.id, place.key, claimedAt));
  const verdict = isBeaten ? 'stale' : judgeClaim(before, player.id, claimedAt);
  const robbed = before && before.released === 0 && before.holder !== player.id ? before : undefined;
  // A win counts as later than the last one even where the server's clock is behind. Otherwise the loser's own claim
  // would win the place back, also from a device that dates it a moment later.
  const now = Math.max(game.now(), (before?.since ?? 0) + 2);

  return game.db.transaction(() => {
    if (verdict === 'won') {
      if (!mayWin()) return 'too soon';
      setHolder(game, player, place, claimedAt, now);
      if (robbed) {
        tellLoss(game, robbed.holder, {
          at: now,
          lost: Math.min(claimedAt, now),
          key: 'msg.lost',
          rival: player.name,
          place: robbed,
        });
        writeLetter(game, 'lost', robbed, player.name);
      }
    }
    const rival = verdict === 'stale' && before?.holder !== player.id ? before : undefined;
    if (rival && lossOf(game, player.id, place.key, Math.min(claimedAt, rival.since)) === undefined) {
      tellLoss(game, player.id, { at: now, lost: rival.since, key: 'msg.taken', rival: rival.owner, place });
    }
    return verdict;
  });
}

/** Frees the place if it is the account's, and wasn't won again since `at`: a device may report a loss late. */
export function releasePlace(game: Game, account: string, key: string, at?: number): void {
  game.db.transaction(() => {
    const sql = `UPDATE places SET released = ?, guards = 0, guarded_until = 0
      WHERE key = ? AND holder = ? AND claimed_at < ?`;
    const isFreed = game.db.run(sql, [at ?? 1, key, account, at ?? Infinity]) > 0;
    if (isFreed) game.db.run('DELETE FROM sieges WHERE place = ?', [key]);
  });
}
