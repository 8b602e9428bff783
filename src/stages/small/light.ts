import { CanvasTexture, LinearFilter, SRGBColorSpace, type Texture } from 'three';

export const white = (alpha: number): string => `rgb(255 255 255 / ${alpha})`;

/** A white picture of light, to be tinted. `paint` has its origin in the middle, 0.5 away from each edge. */
export function lightTexture(pixels: number, paint: (pen: CanvasRenderingContext2D) => void): Texture {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = pixels;
  // Drawn in main memory, so that it outlasts a lost graphics context.
  const pen = canvas.getContext('2d', { willReadFrequently: true });
  pen?.scale(pixels, pixels);
  pen?.translate(0.5, 0.5);
  if (pen) paint(pen);
  const map = new CanvasTexture(canvas);
  map.colorSpace = SRGBColorSpace;
  map.generateMipmaps = false;
  map.minFilter = LinearFilter;
  return map;
}

/** Paints light around the middle, from one radius to another. `stops` gives the opacity at each share of the way. */
export function glow(pen: CanvasRenderingContext2D, from: number, to: number, stops: Record<number, number>): void {
  const light = pen.createRadialGradient(0, 0, from, 0, 0, to);
  for (const [at, alpha] of Object.entries(stops)) light.addColorStop(Number(at), white(alpha));
  pen.fillStyle = light;
  pen.fillRect(-to, -to, 2 * to, 2 * to);
}
