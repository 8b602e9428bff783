import { type Direction, DIRECTIONS, fal, hely, type MazeLayout } from './grid';

/** The player's progress in the maze. */
export interface Explorer {
  cell: number;
  dir: Direction;
  hasKey: boolean;
  doorOpen: boolean;
  seen: ReadonlySet<number>;
}

type Pen = CanvasRenderingContext2D;

const INK = {
  ground: 'rgb(18 13 8 / 78%)',
  frame: 'rgb(233 214 176 / 28%)',
  cell: 'rgb(148 122 84 / 42%)',
  wall: '#e9d6b0',
  locked: '#ff9a3c',
  opened: 'rgb(160 112 66 / 75%)',
  gold: '#ffcf5a',
  band: '#5b3a12',
  stairs: '#7fcf62',
  player: '#9fe0ff',
};

/** Draws what the player knows of the maze onto the canvas, at the size that the page gives it. */
export function drawMap(canvas: HTMLCanvasElement, maze: MazeLayout, explorer: Explorer): void {
  // This option keeps the canvas in main memory, where it survives the loss of the graphics context.
  const pen = canvas.getContext('2d', { willReadFrequently: true });
  const side = Math.round(canvas.clientWidth * Math.min(2, devicePixelRatio));
  if (!pen || side === 0) return;
  canvas.width = canvas.height = side;
  const k = side / (maze.n + 0.6);
  pen.fillStyle = INK.ground;
  pen.fillRect(0, 0, side, side);
  // From here on, a cell is one unit wide, which is `k` pixels.
  pen.setTransform(k, 0, 0, k, 0.3 * k, 0.3 * k);
  pen.lineCap = 'round';
  pen.lineWidth = 1 / k;
  pen.strokeStyle = INK.frame;
  pen.strokeRect(0, 0, maze.n, maze.n);
  for (const cell of explorer.seen) drawCell(pen, maze, cell, k);
  drawDoor(pen, maze, explorer, k);
  drawThings(pen, maze, explorer, k);
  drawPlayer(pen, maze, explorer);
}

/** Calls `draw` with the pen's origin in the upper left corner of the cell. */
function inCell(pen: Pen, maze: MazeLayout, cell: number, draw: () => void): void {
  pen.save();
  pen.translate(...hely(maze, cell));
  draw();
  pen.restore();
}

/** Calls `draw` with the pen turned, so that what it draws on the cell's upper side appears on side `dir`. */
function onSide(pen: Pen, dir: Direction, draw: () => void): void {
  pen.save();
  pen.translate(0.5, 0.5);
  pen.rotate((dir * Math.PI) / 2);
  pen.translate(-0.5, -0.5);
  draw();
  pen.restore();
}

function line(pen: Pen, from: number, to: number): void {
  pen.beginPath();
  pen.moveTo(from, 0);
  pen.lineTo(to, 0);
  pen.stroke();
}

function drawCell(pen: Pen, maze: MazeLayout, cell: number, k: number): void {
  inCell(pen, maze, cell, () => {
    pen.fillStyle = INK.cell;
    pen.fillRect(0, 0, 1, 1);
    pen.strokeStyle = INK.wall;
    pen.lineWidth = Math.max(1.5 / k, 0.12);
    for (const dir of DIRECTIONS) if (fal(maze, cell, dir)) onSide(pen, dir, () => line(pen, 0, 1));
  });
}

function drawDoor(pen: Pen, maze: MazeLayout, { seen, doorOpen }: Explorer, k: number): void {
  const { a, b, irany } = maze.ajto;
  if (!seen.has(a) && !seen.has(b)) return;
  pen.strokeStyle = doorOpen ? INK.opened : INK.locked;
  pen.lineWidth = Math.max(2.5 / k, 0.22);
  inCell(pen, maze, a, () => onSide(pen, irany, () => line(pen, 0.08, 0.92)));
}

function drawThings(pen: Pen, maze: MazeLayout, { seen, hasKey }: Explorer, k: number): void {
  if (!hasKey && seen.has(maze.kulcs)) {
    inCell(pen, maze, maze.kulcs, () => {
      pen.fillStyle = INK.gold;
      pen.beginPath();
      pen.arc(0.5, 0.5, 0.22, 0, 2 * Math.PI);
      pen.fill();
    });
  }
  inCell(pen, maze, maze.start, () => {
    pen.fillStyle = INK.stairs;
    for (let i = 0; i < 3; i++) pen.fillRect(0.2 + 0.2 * i, 0.62 - 0.2 * i, 0.6 - 0.2 * i, 0.16);
  });
  inCell(pen, maze, maze.lada, () => {
    pen.fillStyle = INK.gold;
    pen.fillRect(0.2, 0.32, 0.6, 0.44);
    pen.fillStyle = INK.band;
    pen.fillRect(0.2, 0.47, 0.6, Math.max(1 / k, 0.07));
  });
}

function drawPlayer(pen: Pen, maze: MazeLayout, { cell, dir }: Explorer): void {
  inCell(pen, maze, cell, () =>
    onSide(pen, dir, () => {
      pen.fillStyle = INK.player;
      pen.beginPath();
      pen.moveTo(0.5, 0.14);
      pen.lineTo(0.78, 0.78);
      pen.lineTo(0.5, 0.64);
      pen.lineTo(0.22, 0.78);
      pen.fill();
    }),
  );
}
