/** A colour for the renderer, in linear light. */
export interface Rgb {
  r: number;
  g: number;
  b: number;
}

/** A face's normal, for its light. The engine reverses it where the back of a triangle is seen, as on roofs. */
export interface Normal {
  x: number;
  y: number;
  z: number;
}

const UP: Normal = { x: 0, y: 1, z: 0 };

/** Where a surface's pattern lies: in world metres, so that it runs on across tiles. */
export interface PatternFrame {
  x: number;
  z: number;
  /** Metres of one repeat. */
  scale: number;
}

/** The renderer's values for each vertex, and the feature of each dot or triangle, for picking. */
export interface DotArrays {
  position: Float32Array;
  color: Float32Array;
  faceFeature: Int32Array;
}

/** Three vertices for each triangle. */
export interface MeshArrays extends DotArrays {
  normal: Float32Array;
  uv: Float32Array | null;
}

/** Triangles that lie one after another in the buffer and look alike. */
interface Run {
  from: number;
  end: number;
  color: Rgb;
  feature: number;
  normal: Normal;
}

/** The memory of the last buffer that was freed: fresh memory costs more time than the triangles in it. */
let spare: Float32Array | null = null;

/** Collects the triangles of a tile, then makes arrays of the right size for each layer. */
export class TriBuf {
  private corners = spare ?? new Float32Array(1 << 15);
  private length = 0;
  private painted = 0;
  private readonly runs = new Map<string, Run[]>();

  constructor() {
    spare = null;
  }

  /** The layers that have any triangles. */
  get layers(): string[] {
    return [...this.runs.keys()];
  }

  add(
    ax: number,
    ay: number,
    az: number,
    bx: number,
    by: number,
    bz: number,
    cx: number,
    cy: number,
    cz: number,
  ): void {
    if (this.length + 9 > this.corners.length) this.grow();
    const { corners, length: at } = this;
    corners[at] = ax;
    corners[at + 1] = ay;
    corners[at + 2] = az;
    corners[at + 3] = bx;
    corners[at + 4] = by;
    corners[at + 5] = bz;
    corners[at + 6] = cx;
    corners[at + 7] = cy;
    corners[at + 8] = cz;
    this.length = at + 9;
  }

  /** Assigns all triangles added since the last call to a feature of a layer. */
  paint(layer: string, color: Rgb, feature: number, normal = UP): void {
    const from = this.painted;
    const end = this.length;
    if (from === end) return;
    this.painted = end;
    const run = { from, end, color, feature, normal };
    const runs = this.runs.get(layer);
    if (runs) runs.push(run);
    else this.runs.set(layer, [run]);
  }

  /** The corners of all triangles. */
  positions(): Float32Array<ArrayBuffer> {
    return this.corners.slice(0, this.length);
  }

  arrays(layer: string, pattern: PatternFrame | null): MeshArrays {
    const runs = this.runs.get(layer) ?? [];
    const length = runs.reduce((sum, { from, end }) => sum + end - from, 0);
    const position = new Float32Array(length);
    const normal = new Float32Array(length);
    const color = new Float32Array(length);
    const faceFeature = new Int32Array(length / 9);
    let at = 0;
    for (const run of runs) {
      const end = at + run.end - run.from;
      position.set(this.corners.subarray(run.from, run.end), at);
      faceFeature.fill(run.feature, at / 9, end / 9);
      const { r, g, b } = run.color;
      const { x, y, z } = run.normal;
      for (; at < end; at += 3) {
        color[at] = r;
        color[at + 1] = g;
        color[at + 2] = b;
        normal[at] = x;
        normal[at + 1] = y;
        normal[at + 2] = z;
      }
    }
    return { position, normal, color, uv: pattern && patternOn(position, pattern), faceFeature };
  }

  /** Leaves the memory to the next buffer. This one mustn't be used afterwards. */
  free(): void {
    spare = this.corners;
    this.corners = new Float32Array();
    this.length = 0;
    this.runs.clear();
  }

  private grow(): void {
    const { corners } = this;
    this.corners = new Float32Array(corners.length * 2);
    this.corners.set(corners);
  }
}

export class PointBuf {
  private readonly positions: number[] = [];
  private readonly colors: number[] = [];
  private readonly features: number[] = [];

  add(x: number, y: number, z: number, { r, g, b }: Rgb, feature: number): void {
    this.positions.push(x, y, z);
    this.colors.push(r, g, b);
    this.features.push(feature);
  }

  arrays(): DotArrays {
    return {
      position: new Float32Array(this.positions),
      color: new Float32Array(this.colors),
      faceFeature: new Int32Array(this.features),
    };
  }
}

function patternOn(position: Float32Array, { x, z, scale }: PatternFrame): Float32Array {
  const uv = new Float32Array((position.length / 3) * 2);
  for (let from = 0, to = 0; from < position.length; from += 3, to += 2) {
    uv[to] = ((position[from] as number) + x) / scale;
    uv[to + 1] = ((position[from + 2] as number) + z) / scale;
  }
  return uv;
}
