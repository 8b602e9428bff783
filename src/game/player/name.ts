import { CONFIG } from '../../foundation/config/config';

/** How many characters a name may have. */
export const nameRange = () => ({ min: CONFIG.profile.nameMin, max: CONFIG.profile.nameMax });

/** The name as it is stored, or null when it is too short. Characters are code points. */
export function cleanName(text: string): string | null {
  const { min, max } = nameRange();
  const characters = [...text.replace(/\s+/gu, ' ').trim()];
  return characters.length < min ? null : characters.slice(0, max).join('');
}
