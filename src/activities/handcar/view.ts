/** Metres: how far the line is seen, and how long each drawn piece of it is. */
export const LATAS = 170;
export const SZEG = 2;
/** Metres: the height of the eye, and its distance to the hand-car's front. */
const SZEM = 1.7;
const ELEJE = 2.6;
/** Metres from the hand-car's front to the point of its track that is kept in the middle of the picture. */
const NEAR = 1.2;
/** The share of a track's slope by which the eye turns. */
const TURNS = 1 / 3;
/** Metres from the eye: everything nearer lies below the picture. */
const NEAREST = 1.2;
export const PIECES = LATAS / SZEG;
/** Where the horizon lies, as a share of the picture's height from the top. */
export const HORIZON = 0.4;

/** Projects the line, with the curves ahead of the viewer, into the picture. */
export class LineView {
  /** Pixels: the middle, the horizon, and the size of one metre at one metre's distance. */
  mid = 0;
  hor = 0;
  f = 1;
  /** Pixels by which the jolts of the ride now move the ground down in the picture. */
  bob = 0;
  /** The number of the first piece ahead; each begins at its number times its length. */
  first = 0;
  /** The metres from the line to the eye, positive to the right. */
  private lat = 0;
  /** How far the eye is turned to the right: metres aside for each metre ahead. */
  private turn = 0;
  /** Where the eye is along the line, in metres. */
  private eye = 0;
  /** Metres by which the curves have moved the line to the right where each piece ahead begins. */
  private readonly bends = new Float64Array(PIECES + 1);

  constructor(private readonly curve: (s: number) => number) {}

  fit(width: number, height: number): void {
    this.mid = width / 2;
    this.hor = Math.round(HORIZON * height);
    this.f = 0.95 * height;
  }

  /** Looks down the line from a hand-car at `front`. `track` gives the metres from the line to its own track. */
  lookFrom(front: number, track: (s: number) => number): void {
    const { curve, bends } = this;
    this.eye = front - ELEJE;
    this.follow(front + NEAR, track);
    this.first = Math.floor(this.eye / SZEG) + 1;
    // The first step only reaches to the next piece: with a whole one, the far end would jump at each piece.
    const start = this.first * SZEG - this.eye;
    let turn = curve(this.eye) * start;
    let bend = (turn * start) / 2;
    for (let i = 0; i < bends.length; i++) {
      bends[i] = bend;
      const next = turn + curve((this.first + i + 0.5) * SZEG) * SZEG;
      bend += ((turn + next) / 2) * SZEG;
      turn = next;
    }
  }

  /** Keeps the track at `seen` in the middle, and turns the eye a little with it where it leads to a siding. */
  private follow(seen: number, track: (s: number) => number): void {
    const [from, to] = [track(seen - 0.5), track(seen + 0.5)];
    this.turn = TURNS * (to - from);
    this.lat = (from + to) / 2 - this.turn * this.depth(seen);
  }

  /** Pixels by which all that is far away moves to the left when the eye turns. */
  get aside(): number {
    return this.turn * this.f;
  }

  /** Where the nearest visible piece begins, just behind the eye: metres along the line. */
  get nearest(): number {
    return (this.first - 1) * SZEG;
  }

  /** Metres from the eye. */
  depth(s: number): number {
    return Math.max(NEAREST, s - this.eye);
  }

  sees(s: number): boolean {
    return s > this.eye + NEAREST && s < this.eye + LATAS - SZEG;
  }

  /** How many pixels long a metre is at this point of the line. */
  scale(s: number): number {
    return this.f / this.depth(s);
  }

  x(s: number, lat: number): number {
    const at = Math.max(0, Math.min(PIECES - 0.001, s / SZEG - this.first));
    const i = Math.floor(at);
    const { [i]: near = 0, [i + 1]: far = 0 } = this.bends;
    return this.mid - this.aside + (near + (far - near) * (at - i) + lat - this.lat) * this.scale(s);
  }

  y(s: number): number {
    return this.hor + this.heightAt(this.depth(s)) + this.bob;
  }

  /** Pixels from the horizon down to the ground that lies so many metres from the eye. */
  heightAt(depth: number): number {
    return (SZEM * this.f) / depth;
  }
}
