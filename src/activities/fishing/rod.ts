import type { Point } from './water';

const PARTS = 18;
const RINGS = [0.42, 0.6, 0.75, 0.88, 0.98];
/** Pixels, at the hand and at the tip. */
const THICK = 15;
const THIN = 3.5;
/** The sides of two strips along the rod: the whole rod, whose edges are at 1 and −1, and its lit part. */
const WHOLE = [1, -1] as const;
const LIT = [0.75, 0.15] as const;

/** The rod reaches into the picture from the hand, which is below it to the right. */
export class Rod {
  /** Where the line leaves the rod. */
  readonly tip: Point = { x: 0, y: 0 };
  private readonly butt: Point;
  private readonly reach: Point;
  /** The direction in which the rod bends: down and to the left. */
  private readonly aside: Point;
  private bent = 0;

  constructor(W: number, H: number) {
    this.butt = { x: 1.06 * W, y: 1.04 * H };
    this.reach = { x: -0.32 * W, y: -0.7 * H };
    const length = Math.hypot(this.reach.x, this.reach.y);
    this.aside = { x: this.reach.y / length, y: -this.reach.x / length };
    this.bend(0);
  }

  /** Pulls the tip aside by this many pixels. */
  bend(by: number): void {
    this.bent = by;
    this.tip.x = this.x(1);
    this.tip.y = this.y(1);
  }

  /** The x of the point at this share of the rod's length, and `beside` pixels to its side. */
  private x(share: number, beside = 0): number {
    return this.butt.x + share * this.reach.x + (share * share * this.bent + beside) * this.aside.x;
  }

  private y(share: number, beside = 0): number {
    return this.butt.y + share * this.reach.y + (share * share * this.bent + beside) * this.aside.y;
  }

  draw(pen: CanvasRenderingContext2D, wood: string, gleam: string): void {
    pen.strokeStyle = '#2d2013';
    pen.lineWidth = 1.5;
    this.trace(pen, WHOLE);
    pen.stroke();
    pen.fillStyle = wood;
    pen.fill();
    this.trace(pen, LIT);
    pen.fillStyle = gleam;
    pen.fill();
    pen.fillStyle = '#c9a24e';
    pen.strokeStyle = '#3a2610';
    pen.lineWidth = 1;
    for (const share of RINGS) {
      pen.beginPath();
      pen.arc(this.x(share), this.y(share), 2.4 - 0.8 * share, 0, 2 * Math.PI);
      pen.fill();
      pen.stroke();
    }
  }

  /** Traces the outline of a strip: along one side to the tip, and back along the other. */
  private trace(pen: CanvasRenderingContext2D, [out, back]: readonly [number, number]): void {
    pen.beginPath();
    for (let i = 0; i <= PARTS; i++) this.lineTo(pen, i / PARTS, out);
    for (let i = PARTS; i >= 0; i--) this.lineTo(pen, i / PARTS, back);
    pen.closePath();
  }

  private lineTo(pen: CanvasRenderingContext2D, share: number, side: number): void {
    const beside = (side * (THICK + (THIN - THICK) * share)) / 2;
    pen.lineTo(this.x(share, beside), this.y(share, beside));
  }
}
