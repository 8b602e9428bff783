import type { InventorySnapshot } from '../../src/foundation/client/wire';
import { ITEMS } from '../../src/foundation/config/config.items';
import type { Game, ServerPart } from '../core/game';
import { COUNT, text } from './fields';

const KNOWN = new Set<string>(ITEMS);

export const COUNTERS = {
  type: 'object',
  default: {},
  maxProperties: 500,
  propertyNames: text(40),
  additionalProperties: COUNT,
};

export function bagOf(game: Game, account: string): InventorySnapshot {
  const rows = game.db.all<{ item: string; got: number; sold: number }>(
    'SELECT item, got, sold FROM bags WHERE account = ?',
    [account],
  );
  const sold = rows.filter((row) => row.sold > 0);
  return {
    items: Object.fromEntries(rows.map((row) => [row.item, row.got])),
    spent: Object.fromEntries(sold.map((row) => [row.item, Math.min(row.got, row.sold)])),
  };
}

/** Notes how many of an item were ever collected and sold, unless more are noted already. */
export function keepItem(game: Game, account: string, item: string, got: number, sold: number): void {
  if (!KNOWN.has(item)) return;
  game.db.run(
    `INSERT INTO bags (account, item, got, sold) VALUES (?, ?, ?, ?)
     ON CONFLICT (account, item) DO UPDATE SET got = max(got, excluded.got), sold = max(sold, excluded.sold)`,
    [account, item, got, sold],
  );
}

export const inventory: ServerPart = {
  tables: [
    `CREATE TABLE IF NOT EXISTS bags (
      account TEXT NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
      item TEXT NOT NULL,
      got INTEGER NOT NULL,
      sold INTEGER NOT NULL,
      PRIMARY KEY (account, item)
    ) STRICT`,
  ],

  routes(app, game) {
    app.get('/me/inventory', (request) => bagOf(game, game.requirePlayer(request).id));

    const schema = { body: { type: 'object', properties: { items: COUNTERS, spent: COUNTERS } } };
    app.put<{ Body: InventorySnapshot }>('/me/inventory', { schema }, (request) => {
      const player = game.requirePlayer(request);
      const { items, spent } = request.body;
      return game.db.transaction(() => {
        for (const [item, got] of Object.entries(items)) keepItem(game, player.id, item, got, spent[item] ?? 0);
        return bagOf(game, player.id);
      });
    });
  },
};
