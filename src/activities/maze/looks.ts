import type { MazeKind } from '../../foundation/config/config.activities';
import { blend, parseColor } from '../../view/theme/color';

export interface MazeLook {
  /** The colour of everything beyond the torch's reach. */
  fog: string;
  wall: string;
  mortar: string;
  floor: string;
  ceiling: string;
  /** The colour of the torch's light. */
  light: string;
}

export const LOOKS: Record<MazeKind, MazeLook> = {
  sirbolt: {
    fog: '#060708',
    wall: '#5d6167',
    mortar: '#25282b',
    floor: '#4a4c4f',
    ceiling: '#1d1e20',
    light: '#ffb36a',
  },
  kazamata: {
    fog: '#070403',
    wall: '#6b4030',
    mortar: '#24170f',
    floor: '#4b3a2c',
    ceiling: '#1c1410',
    light: '#ffa04a',
  },
  kripta: {
    fog: '#050706',
    wall: '#5a6152',
    mortar: '#1f241c',
    floor: '#474b40',
    ceiling: '#1a1d18',
    light: '#ffbb72',
  },
};

const BLACK = { r: 0, g: 0, b: 0 };
const WHITE = { r: 255, g: 255, b: 255 };

/** The colour, made lighter by this share, or darker if `amount` is negative. */
export function arnyal(colour: string, amount: number): string {
  const { r, g, b } = blend(
    { ...(amount < 0 ? BLACK : WHITE), a: Math.abs(amount) },
    parseColor(colour) ?? { ...BLACK, a: 1 },
  );
  return `rgb(${r} ${g} ${b})`;
}
