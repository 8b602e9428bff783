import type { Texture } from 'three';
import type { Daypart } from '../../foundation/config/types';
import type { SceneryCategory } from './sceneries';

/** The backdrop and the floor of a figure. Shared and kept for the whole run: no stage frees them. */
export interface SceneryRecord {
  category: SceneryCategory;
  /** Its place among the sceneries of its category. */
  variant: number;
  name: string;
  daypart: Daypart;
  /** The painted picture takes the drawn one's place as soon as it is there. */
  background: Texture;
  floor: Texture;
  /** The colour behind the background until that is drawn, and of the haze in a street. */
  clear: string;
  /** Colour of the key light. */
  key: number;
  /** Colours of the light from above and below. */
  hemi: readonly [sky: number, ground: number];
  /** Colour of the horizon's glow, which catches the figure's outline. */
  rim: string;
}
