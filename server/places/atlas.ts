import type { PlaceWithOwner } from '../../src/foundation/client/wire';
import type { Database, Table } from '../core/database';
import { COUNT, iso } from '../players/fields';

/** An area in degrees. Places on its edges belong to it. */
export type Box = [minLon: number, minLat: number, maxLon: number, maxLat: number];

/** Cells per degree. */
const CELLS = 10;

const cellAt = (degrees: number) => Math.floor(degrees * CELLS);
const cellOf = (x: number, y: number) => x * 10_000 + y;
/** The cell of a row of `places`, as SQL: the same number as from `cellOf`. */
const cellIn = (row: 'old.' | 'new.' | '') => `floor(${row}lon * ${CELLS}) * 10000 + floor(${row}lat * ${CELLS})`;

function indexCells(db: Database): void {
  if (db.get("SELECT name FROM sqlite_schema WHERE name = 'places_of_cell'")) return;
  // On earlier servers players could set this number, and one too large to read hid every place around.
  db.run('UPDATE places SET claims = 1 WHERE claims > ?', [COUNT.maximum]);
  db.run(`CREATE INDEX places_of_cell ON places (${cellIn('')}) WHERE released = 0`);
}

/**
 * An index, and triggers that note each cell whose places may have changed, whichever part of the server changed them.
 */
export const ATLAS: Table[] = [
  indexCells,
  'CREATE TEMP TABLE changed (cell REAL)',
  `CREATE TEMP TRIGGER won AFTER INSERT ON places BEGIN INSERT INTO changed VALUES (${cellIn('new.')}); END`,
  `CREATE TEMP TRIGGER moved AFTER UPDATE ON places BEGIN
    INSERT INTO changed VALUES (${cellIn('old.')}), (${cellIn('new.')});
  END`,
  `CREATE TEMP TRIGGER gone AFTER DELETE ON places BEGIN INSERT INTO changed VALUES (${cellIn('old.')}); END`,
  `CREATE TEMP TRIGGER renamed AFTER UPDATE OF name ON accounts BEGIN
    INSERT INTO changed SELECT ${cellIn('')} FROM places WHERE holder = new.id;
  END`,
];

/** How many places are read at a time. */
const PAGE = 100;

const PLACES = `SELECT places.rowid AS n, key, accounts.name AS owner, since, claims, lon, lat
  FROM places JOIN accounts ON accounts.id = holder
  WHERE ${cellIn('')} = ? AND released = 0 AND places.rowid > ? ORDER BY places.rowid LIMIT ${PAGE}`;

type Row = Omit<PlaceWithOwner, 'owned_since'> & { n: number; since: number };

interface Entry {
  n: number;
  lon: number;
  lat: number;
  json: string;
}

function entryOf({ n, key, owner, since, claims, lon, lat }: Row): Entry {
  const place: PlaceWithOwner = { key, owner, owned_since: iso(since), claims, lon, lat };
  return { n, lon, lat, json: JSON.stringify(place) };
}

/** A cell's places in pages, each under the row number after which it begins. */
type Cell = Map<number, Entry[]>;

/** About how many bytes a page takes in memory. */
const sizeOf = (page: Entry[]) => page.reduce((sum, { json }) => sum + json.length + 100, 500);
const MOST_KEPT_BYTES = 2 ** 25;

/** A piece of an answer ends after about this many characters or milliseconds. */
const PIECE = { length: 2 ** 16, ms: 1 };

/**
 * Who holds which places, by cell. A cell is read when it is requested, and kept in memory until its places change or
 * others need the room.
 */
export function createAtlas(db: Database) {
  /** The cells in memory, in the order in which they were last requested, the latest at the end. */
  const cells = new Map<number, Cell>();
  let size = 0;

  function forget(cell: number): void {
    for (const page of cells.get(cell)?.values() ?? []) size -= sizeOf(page);
    cells.delete(cell);
  }

  function forgetChanged(): void {
    const changed = db.all<{ cell: number }>('SELECT DISTINCT cell FROM changed');
    if (changed.length === 0) return;
    for (const { cell } of changed) forget(cell);
    db.run('DELETE FROM changed');
  }

  function read(cell: number, after: number): Entry[] {
    const pages: Cell = cells.get(cell) ?? new Map();
    cells.delete(cell);
    cells.set(cell, pages);
    const known = pages.get(after);
    if (known) return known;
    const page = db.all<Row>(PLACES, [cell, after]).map(entryOf);
    pages.set(after, page);
    size += sizeOf(page);
    for (const oldest of cells.keys()) {
      if (size <= MOST_KEPT_BYTES) break;
      forget(oldest);
    }
    return page;
  }

  function* pagesOf([minLon, minLat, maxLon, maxLat]: Box): Generator<Entry[]> {
    for (let x = cellAt(minLon); x <= cellAt(maxLon); x++) {
      for (let y = cellAt(minLat); y <= cellAt(maxLat); y++) {
        let page: Entry[] = [];
        do {
          page = read(cellOf(x, y), page.at(-1)?.n ?? 0);
          yield page;
        } while (page.length === PAGE);
      }
    }
  }

  /** The places within the box, as JSON in pieces, so that only the piece that is being sent takes up memory. */
  return function* answer(box: Box): Generator<string, string> {
    const [minLon, minLat, maxLon, maxLat] = box;
    const isInside = ({ lon, lat }: Entry) => lat >= minLat && lat <= maxLat && lon >= minLon && lon <= maxLon;
    forgetChanged();
    let [piece, comma, began] = ['{"places":[', '', performance.now()];
    for (const page of pagesOf(box)) {
      for (const place of page.filter(isInside)) {
        piece += comma + place.json;
        comma = ',';
      }
      if (piece.length < PIECE.length && performance.now() - began < PIECE.ms) continue;
      yield piece;
      [piece, began] = ['', performance.now()];
    }
    return `${piece}]}`;
  };
}
