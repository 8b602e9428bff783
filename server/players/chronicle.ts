import type { ChroniclePage, ChronicleWireRow } from '../../src/foundation/client/wire';
import { countFromNow } from '../core/database';
import type { ServerPart } from '../core/game';
import { iso, KEY, LAST_MOMENT, LONGEST_UPLOAD, MOMENT, NAME, POSITION, text, TYPE } from './fields';

type Stored = ChronicleWireRow<number> & { n: number; account: string };

const word = (maxLength: number) => ({ ...text(maxLength), default: '' });

const ROWS = {
  type: 'object',
  required: ['rows'],
  properties: {
    rows: {
      type: 'array',
      maxItems: 200,
      items: {
        type: 'object',
        required: ['id', 'key'],
        properties: {
          // Rows of old devices carry shorter ids; refusing one would hold up all that follow it.
          id: text(64, 1),
          key: KEY,
          type: { ...TYPE, default: '' },
          name: { ...NAME, default: '' },
          ...POSITION,
          kind: word(20),
          by: word(60),
          foe: word(100),
          quiz: word(200),
          won: word(20),
          from: word(60),
          at: { ...MOMENT, default: 0 },
        },
      },
    },
  },
};

/** Asks for the rows after a cursor, or for the latest before a moment: of one place, or of all if `place` is empty. */
const PAGE = {
  type: 'object',
  properties: {
    limit: { type: 'integer', minimum: 1, maximum: 200, default: 200 },
    after: text(20),
    place: text(400),
    kind: { ...text(20), default: '' },
    before: { ...text(40), default: '' },
  },
};

interface Page {
  limit: number;
  after?: string;
  place?: string;
  kind: string;
  before: string;
}

function toWire({ n: _n, account: _account, ...row }: Stored): ChronicleWireRow {
  return { ...row, at: iso(row.at) };
}

export const chronicle: ServerPart = {
  tables: [
    `CREATE TABLE IF NOT EXISTS chronicle (
      n INTEGER PRIMARY KEY AUTOINCREMENT,
      account TEXT NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
      id TEXT NOT NULL,
      key TEXT NOT NULL,
      type TEXT NOT NULL,
      name TEXT NOT NULL,
      lon REAL,
      lat REAL,
      kind TEXT NOT NULL,
      "by" TEXT NOT NULL,
      foe TEXT NOT NULL,
      quiz TEXT NOT NULL,
      won TEXT NOT NULL,
      "from" TEXT NOT NULL,
      at INTEGER NOT NULL,
      UNIQUE (account, id)
    ) STRICT`,
    countFromNow('chronicle'),
    'CREATE INDEX IF NOT EXISTS chronicle_by_arrival ON chronicle (account, n)',
    'DROP INDEX IF EXISTS chronicle_of_place',
    'CREATE INDEX IF NOT EXISTS chronicle_at_place ON chronicle (account, key, at, kind)',
    // For the quota, which deletes won trials before claims and losses.
    "CREATE INDEX IF NOT EXISTS chronicle_by_weight ON chronicle (account, kind IN ('claim', 'lost'))",
  ],

  routes(app, game) {
    function rowsAfter(account: string, { after, limit }: Page): ChroniclePage {
      const start = Number(after) || 0;
      const rows = game.db.all<Stored>('SELECT * FROM chronicle WHERE account = ? AND n > ? ORDER BY n LIMIT ?', [
        account,
        start,
        limit + 1,
      ]);
      const page = rows.slice(0, limit);
      return { rows: page.map(toWire), cursor: String(page.at(-1)?.n ?? start), more: rows.length > limit };
    }

    function rowsBefore(account: string, { place = '', kind, before, limit }: Page): ChroniclePage {
      // With one condition for both cases, the database wouldn't use its index.
      const there = place === '' ? "?2 = ''" : 'key = ?2';
      const rows = game.db.all<Stored>(
        // Finds the rows by the index alone: reading all rows of a long chronicle would hold up everybody.
        `SELECT * FROM chronicle WHERE n IN (
           SELECT n FROM chronicle WHERE account = ?1 AND ${there} AND (?3 = '' OR kind = ?3) AND at < ?4
           ORDER BY at DESC, n DESC LIMIT ?5)
         ORDER BY at DESC, n DESC`,
        [account, place, kind, Date.parse(before) || LAST_MOMENT, limit + 1],
      );
      const page = rows.slice(0, limit).toReversed();
      return { rows: page.map(toWire), cursor: '', more: rows.length > limit };
    }

    app.get<{ Querystring: Page }>('/chronicle', { schema: { querystring: PAGE } }, (request) => {
      const { id } = game.requirePlayer(request);
      const { query } = request;
      return query.place === undefined ? rowsAfter(id, query) : rowsBefore(id, query);
    });

    const upload = { schema: { body: ROWS }, bodyLimit: LONGEST_UPLOAD };
    app.post<{ Body: { rows: ChronicleWireRow<number>[] } }>('/chronicle', upload, (request) => {
      const player = game.requirePlayer(request);
      game.db.transaction(() => {
        for (const row of request.body.rows) {
          game.db.run(
            `INSERT INTO chronicle (account, id, key, type, name, lon, lat, kind, "by", foe, quiz, won, "from", at)
             VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?) ON CONFLICT (account, id) DO NOTHING`,
            // prettier-ignore
            [
              player.id, row.id, row.key, row.type, row.name, row.lon, row.lat, row.kind, row.by, row.foe, row.quiz,
              row.won, row.from, Math.round(row.at),
            ],
          );
        }
      });
      return {};
    });

    // The game reads the owner of a place from these rows, by name.
    game.onRename.push((player, oldName) => {
      game.db.run(
        `UPDATE chronicle SET "by" = iif("by" = ?3, ?2, "by"), "from" = iif("from" = ?3, ?2, "from")
         WHERE account = ?1 AND ?3 IN ("by", "from")`,
        [player.id, player.name, oldName],
      );
    });
  },
};
