import { CanvasTexture, LinearMipmapNearestFilter, RepeatWrapping, SRGBColorSpace } from 'three';
import { element } from '../../foundation/page/element';

export type Pen = CanvasRenderingContext2D;

/** A new canvas, empty and transparent. */
export function makeCanvas(width: number, height: number): Pen {
  const canvas = element('canvas', { attributes: { width, height } });
  // Drawn in main memory: the engine takes small pictures from there faster than from the graphics card.
  const pen = canvas.getContext('2d', { willReadFrequently: true });
  if (!pen) throw new Error('This page cannot draw.');
  return pen;
}

/**
 * A canvas whose transparent parts have a colour. If they were black, the drawing's edges would look dark where the
 * engine blends the two.
 */
export function tintedCanvas(width: number, height: number, tint: string): Pen {
  const pen = makeCanvas(width, height);
  pen.globalAlpha = 1 / 255;
  pen.fillStyle = tint;
  pen.fillRect(0, 0, width, height);
  pen.globalAlpha = 1;
  return pen;
}

/** Turns a drawing into a texture. */
export function finish(pen: Pen): CanvasTexture {
  const texture = new CanvasTexture(pen.canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}

/** Turns a drawing in greys into a repeating texture, to be multiplied with a surface's colour. */
export function finishPattern(pen: Pen): CanvasTexture {
  const texture = new CanvasTexture(pen.canvas);
  texture.wrapS = RepeatWrapping;
  texture.wrapT = RepeatWrapping;
  // One mipmap instead of a blend of two: half the work, over the whole screen, and soft greys show no difference.
  texture.minFilter = LinearMipmapNearestFilter;
  return texture;
}

/** A random generator that gives the same numbers at every start, from 0 to below 1. */
export function seeded(seed: number): () => number {
  let state = seed;
  return () => {
    state ^= state << 13;
    state ^= state >>> 17;
    state ^= state << 5;
    return (state >>> 0) / 2 ** 32;
  };
}
