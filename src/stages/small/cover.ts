import type { Texture } from 'three';

/** The part of a picture that fills a box: how much of it, and from where, sideways and upwards. */
export interface Crop {
  repeat: [number, number];
  offset: [number, number];
}

const WHOLE: Crop = { repeat: [1, 1], offset: [0, 0] };

/**
 * The part of a picture that fills a box without being stretched, around the horizon, which is a share of the height
 * from the top. `picture` and `box` are widths divided by heights.
 */
export function cropAround(horizon: number, picture: number, box: number): Crop {
  if (box < picture) return { repeat: [box / picture, 1], offset: [(1 - box / picture) / 2, 0] };
  const band = picture / box;
  return { repeat: [1, band], offset: [0, Math.min(1 - band, Math.max(0, 1 - horizon - band / 2))] };
}

/** Fits a scenery behind the stage. Only a painted picture names its horizon; a drawn backdrop may be stretched. */
export function cover(background: Texture, aspect: number): void {
  const horizon: unknown = background.userData['fokusz'];
  const { width, height } = background;
  const { repeat, offset } = typeof horizon === 'number' ? cropAround(horizon, width / height, aspect) : WHOLE;
  background.repeat.set(...repeat);
  background.offset.set(...offset);
}
