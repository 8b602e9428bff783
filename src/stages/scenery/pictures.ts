import type { Daypart } from '../../foundation/config/types';
import type { SceneName } from './sceneries';

const ENDINGS: Record<Daypart, string> = { day: '-nappal', dusk: '-alkony', night: '-ejjel' };

/** For outdoor scenes: the part of the day in the picture without a suffix. Rooms have only that picture. */
export const FIRST_LIGHT: Partial<Record<SceneName, Daypart>> = {
  forest: 'night',
  swamp: 'night',
  ruin: 'dusk',
  battlefield: 'dusk',
  cemetery: 'night',
  plague: 'night',
  city: 'night',
  alley: 'night',
  market: 'night',
  lotervar: 'dusk',
  tisztas: 'dusk',
  lovolde: 'night',
  topart: 'night',
};

/** The address of a landscape's picture for a part of the day. Only for landscapes that were painted in each light. */
export const inLight = (path: string, daypart: Daypart): string => `${path}${ENDINGS[daypart]}.webp`;

/** The address of a scene's painted picture, for this part of the day if there is one. */
export function sceneryUrl(scene: SceneName, daypart?: Daypart): string {
  const path = `icons/stage/${scene}`;
  const first = FIRST_LIGHT[scene];
  return !daypart || !first || first === daypart ? `${path}.webp` : inLight(path, daypart);
}
