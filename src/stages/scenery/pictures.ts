import type { Daypart } from '../../foundation/config/types';

const LIGHTS: Record<Daypart, string> = { day: '-nappal', dusk: '-alkony', night: '-ejjel' };

/** The light of the picture whose name ends without one. A room has no other. */
const FIRST_LIGHT = { forest: 'night', swamp: 'night', topart: 'night', tisztas: 'dusk' } as const;

export type Scene = keyof typeof FIRST_LIGHT | 'cave' | 'apothecary';

/** The picture of a land that was painted in each light. */
export const inLight = (path: string, daypart: Daypart): string => `${path}${LIGHTS[daypart]}.webp`;

/** The painted ground of a scene at this part of the day. */
export function sceneryUrl(scene: Scene, daypart: Daypart): string {
  const path = `icons/stage/${scene}`;
  const first: Daypart | undefined = FIRST_LIGHT[scene as keyof typeof FIRST_LIGHT];
  return first === undefined || first === daypart ? `${path}.webp` : inLight(path, daypart);
}
