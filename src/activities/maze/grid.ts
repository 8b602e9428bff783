/** 0 north, 1 east, 2 south, 3 west. */
export type Direction = 0 | 1 | 2 | 3;

/** A square of `n` × `n` cells, numbered row by row from the northwest. */
export interface Grid {
  n: number;
  /** The walls of each cell: bit 0 for the north side, and so on by direction. The border is closed. */
  falak: readonly number[];
}

/** A door stands between `a`, on the entrance's side, and `b`, which lies in direction `irany` from `a`. */
export interface Door {
  a: number;
  b: number;
  irany: Direction;
}

export interface MazeLayout extends Grid {
  start: number;
  startIrany: Direction;
  kulcs: number;
  lada: number;
  ajto: Door;
  /** The fewest steps to the key and on to the chest. */
  lepesek: number;
}

/** A step to the cell `hova`, or what is in the way: a wall or the door. */
export type MazeStep = { ok: true; hova: number } | { ok: false; ok2: 'fal' | 'ajto' };

export const DIRECTIONS: readonly Direction[] = [0, 1, 2, 3];

/** What a step in each direction adds to the column and the row. */
export const IRANY: readonly (readonly [dx: number, dz: number])[] = [
  [0, -1],
  [1, 0],
  [0, 1],
  [-1, 0],
];

export const turned = (dir: Direction, quarters: number): Direction => ((dir + quarters + 4) % 4) as Direction;

/** The column and the row of a cell. */
export const hely = ({ n }: Grid, cell: number): [x: number, z: number] => [cell % n, Math.floor(cell / n)];

/** The neighbouring cell in this direction, or undefined beyond the border. */
export function neighbour(grid: Grid, cell: number, dir: Direction): number | undefined {
  const { n } = grid;
  const [x, z] = hely(grid, cell);
  const [dx, dz] = IRANY[dir] as (typeof IRANY)[number];
  const [nx, nz] = [x + dx, z + dz];
  return nx >= 0 && nz >= 0 && nx < n && nz < n ? nz * n + nx : undefined;
}

export const fal = ({ falak }: Grid, cell: number, dir: Direction): boolean => ((falak[cell] ?? 15) & (1 << dir)) !== 0;

/** Whether the door is on this side of the cell. It is a side of both cells that it separates. */
export const ajtoEl = ({ ajto: { a, b, irany } }: Pick<MazeLayout, 'ajto'>, cell: number, dir: Direction): boolean =>
  (cell === a && dir === irany) || (cell === b && dir === turned(irany, 2));

export function lepes(maze: MazeLayout, cell: number, dir: Direction, doorOpen: boolean): MazeStep {
  const hova = neighbour(maze, cell, dir);
  if (hova === undefined || fal(maze, cell, dir)) return { ok: false, ok2: 'fal' };
  if (!doorOpen && ajtoEl(maze, cell, dir)) return { ok: false, ok2: 'ajto' };
  return { ok: true, hova };
}

/** The cells visible from `cell`, itself first: straight on in each direction, up to a wall or the closed door. */
export function latszik(maze: MazeLayout, cell: number, doorOpen: boolean): number[] {
  const seen = [cell];
  for (const dir of DIRECTIONS) {
    let step = lepes(maze, cell, dir, doorOpen);
    while (step.ok) {
      seen.push(step.hova);
      step = lepes(maze, step.hova, dir, doorOpen);
    }
  }
  return seen;
}

/** The result of a search from one cell. */
export interface Ways {
  /** Steps to each cell; −1 where no way leads. */
  distance: number[];
  /** The shortest way to a cell, both ends included, or undefined if there is none. */
  to: (cell: number) => number[] | undefined;
}

/** Searches the shortest ways from a cell; a closed door, when one is given, lets nobody through. */
export function ways(grid: Grid, from: number, closed?: Door): Ways {
  const distance = grid.falak.map(() => -1);
  const before = new Map<number, number>();
  distance[from] = 0;
  // The loop below appends to the queue while it goes through it.
  const queue = [from];
  for (const cell of queue) {
    for (const dir of DIRECTIONS) {
      if (fal(grid, cell, dir) || (closed && ajtoEl({ ajto: closed }, cell, dir))) continue;
      const next = neighbour(grid, cell, dir);
      if (next === undefined || distance[next] !== -1) continue;
      distance[next] = (distance[cell] ?? 0) + 1;
      before.set(next, cell);
      queue.push(next);
    }
  }
  return {
    distance,
    to(cell) {
      if (distance[cell] === -1) return undefined;
      const way = [cell];
      for (let at = before.get(cell); at !== undefined; at = before.get(at)) way.unshift(at);
      return way;
    },
  };
}

/** A shortest walk from one cell to another, both included. */
export const ut = (grid: Grid, a: number, b: number, closed?: Door): number[] | null =>
  ways(grid, a, closed).to(b) ?? null;
