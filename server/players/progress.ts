import type { ProgressAnswer, ProgressBundle } from '../../src/foundation/client/wire';
import { CONFIG } from '../../src/foundation/config/config';
import { elixirPlafon, maxHp } from '../../src/game/player/levels';
import type { ServerPart } from '../core/game';
import { COUNT, KEY, MOMENT } from './fields';
import { mergeProgress } from './merge';

interface Saved {
  seq: number;
  /** Null after the player started over. */
  state: string | null;
}

const GARRISON = {
  type: 'object',
  required: ['n', 'until'],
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
          maxProperties: 2000,
          propertyNames: KEY,
          additionalProperties: GARRISON,
        },
      },
    },
    missions: { type: 'object', properties: { rev: COUNT } },
    agreed: { type: 'object', properties: { coins: AGREED, hp: AGREED, elixir: AGREED } },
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
  ],

  routes(app, game) {
    const find = (account: string) =>
      game.db.get<Saved>('SELECT seq, state FROM progress WHERE account = ?', [account]);

    app.get('/me/progress', (request): ProgressAnswer | { exists: false; seq: number } => {
      const player = game.requirePlayer(request);
      const saved = find(player.id);
      const state = read(saved);
      const seq = saved?.seq ?? 0;
      return state ? { ...state, name: player.name, seq, exists: true } : { exists: false, seq };
    });

    app.put<{ Body: ProgressBundle }>('/me/progress', { schema: { body: BUNDLE } }, (request): ProgressAnswer => {
      const player = game.requirePlayer(request);
      const saved = find(player.id);
      // Whatever a device calls its player, the account's name is the name.
      const state = { ...mergeProgress(read(saved), request.body, game.now()), name: player.name };
      const seq = (saved?.seq ?? 0) + 1;
      game.db.run(
        `INSERT INTO progress (account, seq, state) VALUES (?, ?, ?)
         ON CONFLICT (account) DO UPDATE SET seq = excluded.seq, state = excluded.state`,
        [player.id, seq, JSON.stringify(state)],
      );
      return { ...state, seq };
    });
  },
};
