import type { NoProgress, ProgressAnswer, ProgressBundle } from '../../src/foundation/client/wire';
import { CONFIG } from '../../src/foundation/config/config';
import { elixirPlafon, maxHp } from '../../src/game/player/levels';
import type { Player, ServerPart } from '../core/game';
import { COUNT, KEY, LONGEST, MOMENT } from './fields';
import { mergeProgress, MOST_GARRISONS } from './merge';
import { book, CHANGE, LEDGERS, sumsOf } from './sums';
import { wipesOf } from './wipes';

interface Saved {
  seq: number;
  /** Null after the player started over. */
  state: string | null;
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
          maxProperties: MOST_GARRISONS,
          propertyNames: KEY,
          additionalProperties: GARRISON,
        },
      },
    },
    missions: { type: 'object', properties: { rev: COUNT } },
    agreed: { type: 'object', properties: { coins: AGREED, hp: AGREED, elixir: AGREED } },
    wipes: COUNT,
    change: CHANGE,
  },
};

const read = (saved: Saved | undefined) => (saved?.state ? (JSON.parse(saved.state) as ProgressBundle) : undefined);

export const progress: ServerPart = {
  tables: [
    `CREATE TABLE IF NOT EXISTS progress (
      account TEXT PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
      seq INTEGER NOT NULL,
      state TEXT
    ) STRICT`,
    ...LEDGERS,
  ],

  routes(app, game) {
    const find = (account: string) =>
      game.db.get<Saved>('SELECT seq, state FROM progress WHERE account = ?', [account]);

    function answerFor({ id, name }: Player): ProgressAnswer | NoProgress {
      const saved = find(id);
      const state = read(saved);
      const marks = { seq: saved?.seq ?? 0, wipes: wipesOf(game, id) };
      if (!state) return { exists: false, ...marks };
      return { ...state, name, ...marks, exists: true, sums: sumsOf(game, id, state) };
    }

    function save(player: Player, { change, ...sent }: ProgressBundle): void {
      const saved = find(player.id);
      const stored = read(saved);
      const merged = mergeProgress(stored, sent, game.now());
      const state = change ? book(game, player.id, change, { merged, stored }) : merged;
      game.db.run(
        `INSERT INTO progress (account, seq, state) VALUES (?, ?, ?)
         ON CONFLICT (account) DO UPDATE SET seq = excluded.seq, state = excluded.state`,
        // Whatever a device calls its player, the account's name is the name.
        [player.id, (saved?.seq ?? 0) + 1, JSON.stringify({ ...state, name: player.name })],
      );
    }

    app.get('/me/progress', (request) => answerFor(game.requirePlayer(request)));

    app.put<{ Body: ProgressBundle }>('/me/progress', { schema: { body: BUNDLE }, bodyLimit: LONGEST }, (request) => {
      const player = game.requirePlayer(request);
      const { wipes = Infinity, ...sent } = request.body;
      // From a device that hasn't heard yet that the player started over: the old game must not come back.
      if (wipes < wipesOf(game, player.id)) return answerFor(player);
      game.db.transaction(() => save(player, sent));
      return answerFor(player);
    });
  },
};
