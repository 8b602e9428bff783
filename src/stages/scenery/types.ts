import type { Texture } from 'three';
import type { Daypart } from '../../foundation/config/types';
import type { SceneryCategory } from './sceneries';

/** What stands behind and under a figure. Kept for the run and shared: no stage frees it. */
export interface SceneryRecord {
  category: SceneryCategory;
  /** Its place among the sceneries of its category. */
  variant: number;
  name: string;
  /** The hour that it shows. */
  daypart: Daypart;
  /** The painted picture takes the drawn one's place as soon as it is there. */
  background: Texture;
  floor: Texture;
  clear: string;
  /** Colour of the key light. */
  key: number;
  /** Colours of the light from above and below. */
  hemi: readonly [sky: number, ground: number];
  /** Colour of the horizon's glow, which catches the figure's outline. */
  rim: string;
}
