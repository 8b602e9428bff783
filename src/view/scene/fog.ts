import { clamp } from '../../map/earth/geo';
import type { FogFit } from '../types';

/** Shares of the covered radius: where the fog begins, where it hides all, and how far one sees in foggy weather. */
export interface FogShares {
  start?: number;
  full?: number;
  weather?: number;
}

/** Metres of depth in front of the camera. */
export interface FogRange {
  near: number;
  far: number;
}

/** The land fades over at least this share of the view's height, or its end would show as a line. */
const FADE = 0.19;

/** Fits the fog so that it hides ground without tiles; in the corners of a wide view, only in part. Changes `fog`. */
export function fitFog(fog: FogRange, fit: FogFit, foggy: boolean, shares: FogShares = {}): void {
  const { start = 0.25, full = 0.95, weather = 0.6 } = shares;
  const { cover, ahead, dist, pitch, tanHalf, aspect } = fit;
  const half = tanHalf || 0.52;
  const level = Math.cos(pitch);
  const depth = dist + ahead * level;
  const corner = cornerReach(cover, depth, level, half * (aspect || 1));
  const clear = Math.max(Math.min(full * cover, 0.95 * corner), 0.35 * cover) * (foggy ? weather : 1);
  const far = depth + clear * level;
  // A point's height on the screen depends on the inverse of its depth. `0.8 * dist` keeps the player nearly free of
  // fog.
  const soft = Math.max(0.8 * dist, 1 / (1 / far + (2 * half * FADE) / (dist * Math.tan(pitch))));
  fog.near = Math.max(1, foggy ? 0.6 * dist : Math.min(soft, depth + ((clear * start) / full) * level));
  fog.far = Math.max(fog.near + 1, far);
}

/** How far ahead of the covered circle's centre the side of the view leaves the circle; 0 if the two never meet. */
function cornerReach(cover: number, depth: number, level: number, side: number): number {
  const a = 1 + (side * level) ** 2;
  const b = 2 * depth * side ** 2 * level;
  const c = (depth * side) ** 2 - cover ** 2;
  const disc = b * b - 4 * a * c;
  return disc > 0 ? (Math.sqrt(disc) - b) / (2 * a) : 0;
}

/** Sets the fog as long as the covered radius is unknown. Changes `fog`. */
export function plainFog(fog: FogRange, viewRadius: number, foggy: boolean): void {
  const sight = viewRadius * (foggy ? 0.45 : 1);
  fog.near = 0.55 * sight;
  fog.far = 2.4 * sight;
}

export function fogAmount({ near, far }: FogRange, depth: number): number {
  return clamp((depth - near) / Math.max(1, far - near), 0, 1);
}
