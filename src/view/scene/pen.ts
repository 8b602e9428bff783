import { CanvasTexture, RepeatWrapping, SRGBColorSpace } from 'three';
import { element } from '../../foundation/page/element';

export type Pen = CanvasRenderingContext2D;

/** A fresh drawing surface, empty and see-through. */
export function makeCanvas(width: number, height: number): Pen {
  const pen = element('canvas', { attributes: { width, height } }).getContext('2d');
  if (!pen) throw new Error('This page cannot draw.');
  return pen;
}

export function finish(pen: Pen): CanvasTexture {
  const texture = new CanvasTexture(pen.canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}

/** Raw greys that repeat in both directions, to be multiplied with a surface's colour. */
export function finishPattern(pen: Pen): CanvasTexture {
  const texture = new CanvasTexture(pen.canvas);
  texture.wrapS = RepeatWrapping;
  texture.wrapT = RepeatWrapping;
  return texture;
}

/** The same numbers at every start, from 0 to below 1. */
export function seeded(seed: number): () => number {
  let state = seed;
  return () => {
    state ^= state << 13;
    state ^= state >>> 17;
    state ^= state << 5;
    return (state >>> 0) / 2 ** 32;
  };
}
