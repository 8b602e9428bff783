import type { Point } from './water';

const PARTS = 18;
const RINGS = [0.42, 0.6, 0.75, 0.88, 0.98];

/** The rod reaches into the picture from the hand, which is below it to the right. */
export class Rod {
  private readonly butt: Point;
  private readonly reach: Point;
  /** Where it bends to: down and to the left. */
  private readonly aside: Point;

  constructor(W: number, H: number) {
    this.butt = { x: 1.06 * W, y: 1.04 * H };
    this.reach = { x: -0.32 * W, y: -0.7 * H };
    const length = Math.hypot(this.reach.x, this.reach.y);
    this.aside = { x: this.reach.y / length, y: -this.reach.x / length };
  }

  /** The point at a share of its length, when its tip is `bent` pixels aside. */
  at(share: number, bent: number): Point {
    const { butt, reach, aside } = this;
    const off = share * share * bent;
    return { x: butt.x + share * reach.x + off * aside.x, y: butt.y + share * reach.y + off * aside.y };
  }

  draw(pen: CanvasRenderingContext2D, bent: number, wood: string, gleam: string): void {
    pen.lineCap = 'round';
    const points = Array.from({ length: PARTS + 1 }, (_, i) => this.at(i / PARTS, bent));
    const width = (part: number) => 15 - (11.5 * part) / PARTS;
    trace(pen, points, 0, wood, width);
    trace(pen, points, -1, gleam, (part) => Math.max(0.8, 0.3 * width(part)));
    pen.fillStyle = '#c9a24e';
    pen.strokeStyle = '#3a2610';
    pen.lineWidth = 1;
    for (const share of RINGS) {
      const { x, y } = this.at(share, bent);
      pen.beginPath();
      pen.arc(x, y, 2.4 - 0.8 * share, 0, 2 * Math.PI);
      pen.fill();
      pen.stroke();
    }
  }
}

/** A line that grows thinner from part to part. */
function trace(
  pen: CanvasRenderingContext2D,
  points: readonly Point[],
  shift: number,
  colour: string,
  width: (part: number) => number,
): void {
  pen.strokeStyle = colour;
  for (const [i, { x, y }] of points.entries()) {
    const from = points[i - 1];
    if (!from) continue;
    pen.lineWidth = width(i - 1);
    pen.beginPath();
    pen.moveTo(from.x + shift, from.y + shift);
    pen.lineTo(x + shift, y + shift);
    pen.stroke();
  }
}
