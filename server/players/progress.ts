import type { NoProgress, ProgressAnswer, ProgressBundle } from '../../src/foundation/client/wire';
import { CONFIG } from '../../src/foundation/config/config';
import { elixirPlafon, maxHp } from '../../src/game/player/levels';
import type { Player, ServerPart } from '../core/game';
import { COUNT, KEY, MOMENT, MOST_PLACES, text } from './fields';
import { mergeProgress } from './merge';
import { bookChange, CHANGE, isKnown, LEDGERS, sumsOf } from './sums';
import { wipesOf } from './wipes';

interface Saved {
  seq: number;
  /** Missing before the first save, and after the player started over. */
  state?: ProgressBundle;
}

const GARRISON = {
  type: 'object',
  required: ['n', 'until'],
  additionalProperties: false,
  properties: { n: COUNT, until: MOMENT, at: MOMENT },
};

/** Negative while the device doesn't know what the server holds. */
const AGREED = { type: 'integer' };

const BUNDLE = {
  type: 'object',
  required: ['xp', 'coins', 'hp', 'elixir', 'deaths'],
  additionalProperties: false,
  properties: {
    xp: COUNT,
    coins: COUNT,
    hp: { ...COUNT, maximum: maxHp(CONFIG.progress.level.max) },
    elixir: { ...COUNT, maximum: elixirPlafon() },
    deaths: COUNT,
    daily: { type: ['string', 'null'], maxLength: 10, default: null },
    // `acceptedStreak` checks the values when the streak is merged.
    streak: {
      type: 'object',
      additionalProperties: false,
      properties: {
        last: text(10),
        n: COUNT,
        came: { type: 'object', additionalProperties: false, properties: { day: text(10), at: MOMENT } },
      },
    },
    eagle: { ...MOMENT, default: 0 },
    guards: {
      type: 'object',
      default: {},
      additionalProperties: false,
      properties: {
        pool: { ...COUNT, default: 0 },
        hired: COUNT,
        spent: COUNT,
        places: {
          type: 'object',
          default: {},
          maxProperties: MOST_PLACES,
          propertyNames: KEY,
          additionalProperties: GARRISON,
        },
      },
    },
    missions: { type: 'object', properties: { rev: COUNT } },
    agreed: { type: 'object', properties: { coins: AGREED, hp: AGREED, elixir: AGREED } },
    wipes: COUNT,
    change: CHANGE,
    // Members that aren't listed are silently dropped. The name comes from the account.
  } satisfies Record<Exclude<keyof ProgressBundle, 'name'>, object>,
};

export const progress: ServerPart = {
  tables: [
    `CREATE TABLE IF NOT EXISTS progress (
      account TEXT PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
      seq INTEGER NOT NULL,
      state TEXT
    ) STRICT`,
    // Earlier servers accepted any number of long keys, and everybody waits while such a state is read. States that are
    // nested too deeply for SQLite are left out: the update would fail at them.
    `UPDATE progress SET state = json_set(state, '$.guards.places', json('{}'))
     WHERE octet_length(state) > ${2 ** 21} AND json_valid(state)`,
    // Earlier servers didn't note who had signed in: a saved game or a session shows it.
    `UPDATE accounts SET admitted = 1
     WHERE admitted = 0 AND id IN (SELECT account FROM progress UNION SELECT account FROM sessions)`,
    ...LEDGERS,
  ],

  routes(app, game) {
    function find(account: string): Saved {
      const sql = 'SELECT seq, state FROM progress WHERE account = ?';
      const { seq = 0, state } = game.db.get<{ seq: number; state: string | null }>(sql, [account]) ?? {};
      return { seq, ...(state && { state: JSON.parse(state) as ProgressBundle }) };
    }

    function answer({ id, name }: Player, { seq, state }: Saved, wipes: number): ProgressAnswer | NoProgress {
      if (!state) return { exists: false, seq, wipes };
      return { ...state, name, seq, wipes, exists: true, sums: sumsOf(game, id, state) };
    }

    function save(player: Player, { change, ...sent }: ProgressBundle): Saved {
      const { seq, state: stored } = find(player.id);
      const merged = mergeProgress(stored, sent, game.now());
      const booked = change ? bookChange(game, player.id, change, { merged, stored }) : merged;
      // The name is always the account's, whatever the device sends.
      const saved = { seq: seq + 1, state: { ...booked, name: player.name } };
      game.db.run(
        `INSERT INTO progress (account, seq, state) VALUES (?, ?, ?)
         ON CONFLICT (account) DO UPDATE SET seq = excluded.seq, state = excluded.state`,
        [player.id, saved.seq, JSON.stringify(saved.state)],
      );
      return saved;
    }

    app.get('/me/progress', (request) => {
      const player = game.requirePlayer(request);
      return answer(player, find(player.id), wipesOf(game, player.id));
    });

    app.put<{ Body: ProgressBundle }>('/me/progress', { schema: { body: BUNDLE } }, (request) => {
      const player = game.requirePlayer(request);
      const { wipes = Infinity, ...sent } = request.body;
      const known = wipesOf(game, player.id);
      // A device that doesn't know yet that the player started over must not bring the old game back.
      if (wipes < known) return answer(player, find(player.id), known);
      const { ledger = '', told: id = '' } = sent.change ?? {};
      const lost = id !== '' && !isKnown(game, player.id, { id, ledger });
      const saved = game.db.transaction(() => save(player, sent));
      return { ...answer(player, saved, known), ...(lost && { lost }) };
    });
  },
};
