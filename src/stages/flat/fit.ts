/** Where a landscape has its horizon, as a share of the height: in its picture (`fy`), and on the stage if possible. */
export interface Ground {
  fy: number;
  horizontCel: number;
}

/** How a landscape covers the stage: its scale and its upper left corner, in pixels of the page. */
export interface Fit {
  s: number;
  ox: number;
  oy: number;
  /** Converts a height in the picture, given as a share of the whole, to pixels of the stage. */
  y: (share: number) => number;
}

/** The shape in which landscapes are painted. */
const UPRIGHT = { width: 4, height: 5 };

/** Covers the stage without stretching the picture, with the horizon as near to `horizontCel` as that allows. */
export function fedes(W: number, H: number, { fy, horizontCel }: Ground, { width, height } = UPRIGHT): Fit {
  const s = Math.max(W / width, H / height);
  const oy = Math.min(0, Math.max(H - height * s, H * horizontCel - fy * height * s));
  return { s, ox: (W - width * s) / 2, oy, y: (share) => oy + share * height * s };
}
