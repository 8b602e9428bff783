import { t } from '../../foundation/text/strings';
import type { WalkPoint } from '../../map/walks/types';

/** A tour's length, as "500 m" or "1.5 km". */
export const turaHossz = (meters: number): string =>
  meters < 1000 ? `${meters} m` : `${Math.round(meters / 100) / 10} km`;

/** Says where a tour starts; the text begins in lower case. */
export function turaHely({ kind, names: [a, b] }: { kind: WalkPoint['kind']; names: readonly string[] }): string {
  if (!a) return t('tour.at.none');
  if (kind === 'mid') return t('tour.at.mid', { a });
  return b ? t('tour.at.corner2', { a, b }) : t('tour.at.corner1', { a });
}
