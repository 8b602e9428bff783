import type { WeatherConditions } from '../../foundation/weather';
import { clamp } from '../../map/earth/geo';

export const RAIN_KINDS = 5;
export const SNOW_KINDS = 3;
const FEWEST = 20;

export interface Falling {
  snowy: boolean;
  kinds: number;
  /** Particles of each kind. */
  each: number;
}

/** What falls from the sky, if anything. `most`: the number of particles in the heaviest rain or snow. */
export function whatFalls({ rain, snow }: Pick<WeatherConditions, 'rain' | 'snow'>, most: number): Falling | null {
  if (!rain && !snow) return null;
  const snowy = snow > rain;
  const kinds = snowy ? SNOW_KINDS : RAIN_KINDS;
  const total = Math.round(0.35 * most + 0.65 * most * Math.max(rain, snow));
  return { snowy, kinds, each: Math.max(FEWEST, Math.round(total / kinds)) };
}

/** The height in metres of the box around the focus in which rain or snow falls. */
export function fallBox(distance: number): number {
  return clamp(0.9 * Math.max(50, distance), 60, 3000);
}

/**
 * Speeds in metres per second, which look the same on the screen at every zoom (`mpp`: metres per pixel). The wind
 * blows from the west.
 */
export function fallSpeed(mpp: number, snowy: boolean, wind: number | undefined): { fall: number; drift: number } {
  const fall = mpp * (snowy ? 45 : 260);
  return { fall, drift: (Math.max(2, wind || 8) / 40) * fall };
}

/** One kind of drop or flake, with its particles spread over a box of size 1. */
export class Swarm {
  /** x and z from -0.5 to 0.5, y from 0 on the ground to 1. */
  private readonly places: Float32Array;
  private readonly speeds: Float32Array;
  private readonly phases: Float32Array;
  /** The positions to draw, in metres from the swarm's middle on the ground. */
  readonly positions: Float32Array;

  constructor(
    count: number,
    private readonly random: () => number,
  ) {
    this.places = Float32Array.from({ length: 3 * count }, (_, i) => random() - (i % 3 === 1 ? 0 : 0.5));
    this.speeds = Float32Array.from({ length: count }, () => 0.7 + 0.6 * random());
    this.phases = Float32Array.from({ length: count }, () => 2 * Math.PI * random());
    this.positions = new Float32Array(3 * count);
  }

  /** Moves the particles. `fall` and `drift` are shares of the box, `sway` is in metres. */
  step(fall: number, drift: number, box: number, sway: number, time: number): void {
    const { places, speeds, phases, positions, random } = this;
    for (let i = 0, at = 0; i < speeds.length; i++, at += 3) {
      let x = (places[at] as number) + 0.6 * drift;
      let y = (places[at + 1] as number) - fall * (speeds[i] as number);
      if (y < 0) {
        y = 1;
        x = random() - 0.5;
        places[at + 2] = random() - 0.5;
      }
      if (x > 0.5) x -= 1;
      else if (x < -0.5) x += 1;
      places[at] = x;
      places[at + 1] = y;
      const phase = phases[i] as number;
      positions[at] = x * box * 1.6 + (sway && Math.sin(1.3 * time + phase) * sway);
      positions[at + 1] = y * box;
      positions[at + 2] = (places[at + 2] as number) * box * 1.6 + (sway && Math.cos(1.1 * time + phase) * sway);
    }
  }
}
