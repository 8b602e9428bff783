import type { WorldPoint } from '../../../map/earth/geo';
import type { GridTile, TileRecord } from '../../../view/live';
import type { FogFit } from '../../../view/types';
import type { Choice } from './choice';

/** Whether the map shows something at the place of a tile: the tile at any detail, or one of an older grid. */
export function kirajzolva({ key, z, center }: GridTile, records: ReadonlyMap<string, TileRecord>): boolean {
  if (records.has(key)) return true;
  for (const record of records.values()) if (record.z !== z && holds(record, center)) return true;
  return false;
}

const holds = ({ center, half }: GridTile, { x, z }: WorldPoint): boolean =>
  Math.abs(x - center.x) <= half.x && Math.abs(z - center.z) <= half.z;

export interface Coverage {
  /** Metres around the focus in which every wanted tile is drawn. */
  radius: number;
  /** Whether every wanted tile nearer than `near` is drawn. */
  nearReady: boolean;
}

export function coverageOf(
  { jobs, leftOut = Infinity }: Choice,
  records: ReadonlyMap<string, TileRecord>,
  { radius, near }: { radius: number; near: number },
): Coverage {
  const missing = jobs.filter((job) => !kirajzolva(job, records));
  return {
    radius: Math.min(radius, leftOut, ...missing.map(({ dSel }) => dSel)),
    nearReady: missing.every(({ d }) => d > near),
  };
}

export interface FogPace {
  /** Time constants in milliseconds, for closing in and for drawing back. */
  inMs: number;
  outMs: number;
}

/** Moves a length one step towards its target; `dt` is in seconds. */
export function approach(now: number, target: number, dt: number, { inMs, outMs }: FogPace): number {
  const pace = (target < now ? inMs : outMs) / 1000;
  return now + (target - now) * (1 - Math.exp(-dt / pace));
}

/** The fog around the loaded tiles. It follows them smoothly. */
export class CoverageFog {
  /** Metres around the focus that the fog should leave clear; 0 until the tiles are first checked. */
  target = 0;
  /** How many metres more the fog should leave clear in the direction of the view. */
  targetAhead = 0;
  /** The values for the scene. One object for the whole run, since it is filled in every frame. */
  private readonly fit: FogFit = { cover: 0, ahead: 0, dist: 0, pitch: 0, tanHalf: 0, aspect: 1 };

  constructor(private readonly pace: FogPace) {}

  /** The fog of this frame; null until the tiles are first checked. */
  step(
    dt: number,
    { dist, pitch, tanHalf, camera }: Pick<FogFit, 'dist' | 'pitch' | 'tanHalf'> & { camera: { aspect: number } },
  ): FogFit | null {
    const { fit, target } = this;
    if (target <= 0) return null;
    fit.cover = approach(fit.cover || target, target, dt, this.pace);
    fit.ahead = approach(fit.ahead, this.targetAhead, dt, this.pace);
    fit.dist = dist;
    fit.pitch = pitch;
    fit.tanHalf = tanHalf;
    fit.aspect = camera.aspect;
    return fit;
  }
}
