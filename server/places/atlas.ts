/** In degrees; places on its edges belong to it. */
export type Box = [minLon: number, minLat: number, maxLon: number, maxLat: number];

interface Entry {
  lon: number;
  lat: number;
  json: string;
}

interface Cell {
  places: Map<string, Entry>;
  /** All of them, ready to be sent; none when one has changed since. */
  joined?: Buffer | undefined;
}

/** Cells to a degree. */
const CELLS = 10;

const cellAt = (degrees: number) => Math.floor(degrees * CELLS);

const join = (places: Entry[]) => Buffer.from(places.map(({ json }) => json).join());

const OPEN = Buffer.from('{"places":[');
const COMMA = Buffer.from(',');
const CLOSE = Buffer.from(']}');

/** Places by where they lie, each as JSON. A wide answer consists of cells that were joined before. */
export function createAtlas() {
  const cells = new Map<string, Cell>();
  const cellOf = new Map<string, Cell>();

  function remove(key: string): void {
    const cell = cellOf.get(key);
    if (!cell) return;
    cell.places.delete(key);
    cell.joined = undefined;
    cellOf.delete(key);
  }

  function put(key: string, place: Entry): void {
    remove(key);
    const name = `${cellAt(place.lon)},${cellAt(place.lat)}`;
    const cell = cells.get(name) ?? { places: new Map<string, Entry>() };
    cell.places.set(key, place);
    cell.joined = undefined;
    cells.set(name, cell);
    cellOf.set(key, cell);
  }

  /** The cells that the box touches, and whether they lie within it. */
  function touched([minLon, minLat, maxLon, maxLat]: Box): { cell: Cell; isWithin: boolean }[] {
    const [west, east] = [cellAt(minLon), cellAt(maxLon)];
    const [south, north] = [cellAt(minLat), cellAt(maxLat)];
    const found = [];
    for (let x = west; x <= east; x++) {
      for (let y = south; y <= north; y++) {
        const cell = cells.get(`${x},${y}`);
        if (cell) found.push({ cell, isWithin: x > west && x < east && y > south && y < north });
      }
    }
    return found;
  }

  function piece(cell: Cell, [minLon, minLat, maxLon, maxLat]: Box): Buffer {
    const isInside = ({ lon, lat }: Entry) => lat >= minLat && lat <= maxLat && lon >= minLon && lon <= maxLon;
    return join([...cell.places.values()].filter(isInside));
  }

  return {
    remove,
    put,
    /** At least as many places as the answer will have. */
    count: (box: Box) => touched(box).reduce((sum, { cell }) => sum + cell.places.size, 0),
    answer(box: Box): Buffer {
      const pieces = touched(box)
        .map(({ cell, isWithin }) => (isWithin ? (cell.joined ??= join([...cell.places.values()])) : piece(cell, box)))
        .filter(({ length }) => length > 0)
        .flatMap((found) => [COMMA, found]);
      return Buffer.concat([OPEN, ...pieces.slice(1), CLOSE]);
    },
  };
}
