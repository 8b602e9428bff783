/*
 * Paints the round target on a 2D canvas, layer over layer: wood, coloured fields, brass wires,
 * numbers, wear and a shadow at the rim. The radii and the order of the numbers come from the
 * scoring code, so that the painted fields match the scored ones when both get the same rings. The
 * icon reuses the face without its wear, painted on a separate canvas and scaled down beneath an
 * arrow. Both painters save the context's state and restore it at the end.
 */
import { magos } from '../../foundation/rng';
import { NUM_OUT, ORDER, type Rings, RINGS } from './score';

type Surface = CanvasRenderingContext2D;

const COLORS = {
  ink: '#211710',
  parchment: '#ead9b2',
  crimson: '#a32a1f',
  green: '#2d6338',
  brass: '#d2ad58',
  wood: '#3a2414',
  woodDark: '#1f130a',
  number: '#f6e9c6',
};

const FULL = 2 * Math.PI;
/** The angle at which the field of the i-th number begins. */
const edge = (i: number) => ((-90 + 18 * i - 9) * Math.PI) / 180;

/**
 * Starts a new path each time; otherwise the fill would take in the shapes drawn before.
 */
function disc(ctx: Surface, x: number, y: number, r: number, fill: string | CanvasGradient): void {
  ctx.beginPath();
  ctx.arc(x, y, r, 0, FULL);
  ctx.fillStyle = fill;
  ctx.fill();
}

/**
 * Within the radius `from` the gradient keeps its first colour, so a transparent first stop leaves
 * the middle as it was.
 */
function rings(ctx: Surface, x: number, y: number, from: number, to: number, ...stops: [number, string][]) {
  const fill = ctx.createRadialGradient(x, y, from, x, y, to);
  for (const [at, color] of stops) fill.addColorStop(at, color);
  return fill;
}

/** The face on S by S pixels; the number ring touches the edges. */
export function paintFace(
  ctx: Surface,
  S: number,
  { rings: R = RINGS, worn = true }: { rings?: Rings; worn?: boolean } = {},
): void {
  // At 1024 pixels `c` is 512 and `u` is 512 / 1.3, about 394, which leaves some 118 pixels for
  // the number ring.
  const c = S / 2;
  // The double ring's outer radius in pixels. `rings` has the other radii as shares of it.
  const u = c / NUM_OUT;
  ctx.save();
  ctx.clearRect(0, 0, S, S);
  disc(ctx, c, c, c, rings(ctx, c, c, 0.98 * u, c, [0, COLORS.wood], [0.75, '#2c1b0f'], [1, COLORS.woodDark]));
  ctx.strokeStyle = 'rgba(255,220,170,0.05)';
  ctx.lineWidth = Math.max(1, S / 512);
  // Nine faint arcs of 234 degrees, each turned a little further. Their radii run from 1.03 to
  // 1.27, so they stay within the number ring.
  for (let i = 0; i < 9; i++) {
    ctx.beginPath();
    ctx.arc(c, c, u * (1.03 + 0.03 * i), 0.7 * i, 0.7 * i + 1.3 * Math.PI);
    ctx.stroke();
  }
  // The colours alternate by index: 20 is dark with crimson rings, 1 is light with green ones.
  // This closes without a clash because the count of fields is even.
  for (const i of ORDER.keys()) {
    const [field, ring] = i % 2 ? [COLORS.parchment, COLORS.green] : [COLORS.ink, COLORS.crimson];
    for (const [from, to, color] of [
      [R.outer, R.tripleIn, field],
      [R.tripleIn, R.tripleOut, ring],
      [R.tripleOut, R.doubleIn, field],
      [R.doubleIn, 1, ring],
    ] as const) {
      ctx.beginPath();
      // The outer arc runs clockwise and the inner one back, which encloses just this piece of the
      // ring. Field 0 spans -99 to -81 degrees, so its middle is at the top.
      ctx.arc(c, c, to * u, edge(i), edge(i + 1));
      ctx.arc(c, c, from * u, edge(i + 1), edge(i), true);
      ctx.closePath();
      ctx.fillStyle = color;
      ctx.fill();
    }
  }
  // The larger green disc comes first, since the crimson one has to lie on top of it.
  disc(ctx, c, c, R.outer * u, COLORS.green);
  disc(ctx, c, c, R.bull * u, COLORS.crimson);

  ctx.globalAlpha = 0.85;
  ctx.strokeStyle = COLORS.brass;
  ctx.lineWidth = Math.max(1.2, S / 360);
  for (const r of [R.bull, R.outer, R.tripleIn, R.tripleOut, R.doubleIn, 1]) {
    ctx.beginPath();
    ctx.arc(c, c, r * u, 0, FULL);
    ctx.stroke();
  }
  for (const i of ORDER.keys()) {
    const [x, y] = [Math.cos(edge(i)), Math.sin(edge(i))];
    ctx.beginPath();
    ctx.moveTo(c + x * R.outer * u, c + y * R.outer * u);
    ctx.lineTo(c + x * u, c + y * u);
    ctx.stroke();
  }
  // The wires were slightly transparent; the numbers must be opaque again.
  ctx.globalAlpha = 1;

  const size = Math.round(0.2 * u);
  ctx.font = `700 ${size}px 'Cinzel', 'Times New Roman', serif`;
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  for (const [i, number] of ORDER.entries()) {
    // Half a step past the field's edge is its middle: for i = 0 that is -90 degrees, straight up.
    const angle = edge(i + 0.5);
    const x = c + Math.cos(angle) * 1.15 * u;
    const y = c + Math.sin(angle) * 1.15 * u + 0.04 * size;
    ctx.fillStyle = 'rgba(0,0,0,0.55)';
    ctx.fillText(String(number), x + 0.04 * size, y + 0.06 * size);
    ctx.fillStyle = COLORS.number;
    ctx.fillText(String(number), x, y);
  }
  // The wear goes over fields, wires and numbers alike, and the shadow over everything.
  if (worn) wear(ctx, S, c, u);
  disc(ctx, c, c, c, rings(ctx, c, c, 0.72 * c, c, [0, 'rgba(0,0,0,0)'], [1, 'rgba(0,0,0,0.38)']));
  ctx.restore();
}

/** Old hits and scratches, the same on every face. */
function wear(ctx: Surface, S: number, c: number, u: number): void {
  const draw = magos(12345);
  for (let i = 0; i < 260; i++) {
    const angle = FULL * draw();
    // The square root spreads the marks evenly over the area: a draw of 0.25 gives half the
    // radius, and that circle holds a quarter of the disc. Without it they would crowd the middle.
    const r = Math.sqrt(draw()) * u;
    const color = draw() < 0.5 ? 'rgba(0,0,0,0.10)' : 'rgba(255,240,210,0.07)';
    disc(ctx, c + Math.cos(angle) * r, c + Math.sin(angle) * r, Math.max(0.6, S / 700) * (0.5 + draw()), color);
  }
}

/** The target with an arrow in it. */
export function paintIcon(ctx: Surface, S: number): void {
  const c = 0.47 * S;
  const r = 0.4 * S;
  const face = document.createElement('canvas');
  // The face is painted at twice the icon's size and drawn at 0.8 of it, so its fine lines are
  // scaled down rather than up.
  face.width = face.height = Math.round(2 * S);
  paintFace(face.getContext('2d') as Surface, face.width, { worn: false });

  ctx.save();
  ctx.clearRect(0, 0, S, S);
  disc(ctx, c + 0.03 * S, c + 0.05 * S, 1.06 * r, 'rgba(0,0,0,0.35)');
  disc(ctx, c, c, 1.08 * r, rings(ctx, c, c, 0.9 * r, 1.08 * r, [0, '#d9b46a'], [1, '#8a6a32']));
  ctx.drawImage(face, c - r, c - r, 2 * r, 2 * r);

  // The arrow lies along the x axis, its tip in the origin.
  const length = 0.5 * S;
  ctx.translate(c + 0.06 * r, c - 0.04 * r);
  // A negative angle turns anticlockwise on a canvas, so the shaft rises to the right from the
  // tip.
  ctx.rotate(-0.72);
  ctx.lineCap = 'round';
  // The wide dark stroke comes first and shows as an outline on both sides of the narrow light
  // one.
  for (const [color, width] of [
    ['#3a2412', 0.05],
    ['#d8b276', 0.028],
  ] as const) {
    ctx.beginPath();
    ctx.moveTo(0, 0);
    ctx.lineTo(length, 0);
    ctx.strokeStyle = color;
    ctx.lineWidth = width * S;
    ctx.stroke();
  }
  for (const [at, color] of [
    [0.78, '#b8402f'],
    [0.84, '#f1e2bd'],
  ] as const) {
    ctx.fillStyle = color;
    for (const side of [1, -1]) {
      ctx.beginPath();
      ctx.moveTo(at * length, 0);
      ctx.lineTo((at + 0.2) * length, side * 0.07 * S);
      ctx.lineTo((at + 0.2) * length, 0);
      ctx.fill();
    }
  }
  disc(ctx, 0, 0, 0.022 * S, 'rgba(0,0,0,0.45)');
  ctx.restore();
}
