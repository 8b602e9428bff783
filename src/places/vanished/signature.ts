import { CONFIG } from '../../foundation/config/config';
import type { MapInfo } from '../../map/worker/messages';
import { csoportSzabaly } from '../list/survey';

/** A text that changes with the maps on the device and with the rules by which they give places. */
export function mapSignature(maps: readonly Pick<MapInfo, 'code' | 'size' | 'comment'>[]): string {
  const editions = maps.map(({ code, size, comment }) => [code, size, comment ?? ''].join(':'));
  const rule = csoportSzabaly();
  const group = rule ? `#csoport:${JSON.stringify(rule.min)}@${Math.round(rule.m)}` : '';
  const types = Object.entries(CONFIG.poi.types).flatMap(([type, { on }]) => (on ? type : []));
  return `${editions.toSorted().join('|')}${group}#fajtak:${types.toSorted().join()}`;
}
