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
    for (let i = 0; i < PARTS; i++) {
      const width = 15 - (11.5 * i) / PARTS;
      const [from, to] = [this.at(i / PARTS, bent), this.at((i + 1) / PARTS, bent)];
      stroke(pen, from, to, 0, width, wood);
      stroke(pen, from, to, -1, Math.max(0.8, 0.3 * width), gleam);
    }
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

function stroke(pen: CanvasRenderingContext2D, from: Point, to: Point, shift: number, width: number, colour: string) {
  pen.strokeStyle = colour;
  pen.lineWidth = width;
  pen.beginPath();
  pen.moveTo(from.x + shift, from.y + shift);
  pen.lineTo(to.x + shift, to.y + shift);
  pen.stroke();
}
