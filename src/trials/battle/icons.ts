import type { BattleKey } from '../../foundation/config/config.enemies';
import { svgElement } from '../../foundation/page/element';

/** Filled shapes in a square of 24. */
const RC_ICONS: Record<BattleKey['icon'], string> = {
  sword:
    'M21.8 2.2 21 7 11.2 16.8l-4-4L17 3zM5 12l1.7-1.7 7 7L12 19zM6.8 15.3l1.9 1.9-2.9 2.9-1.9-1.9z' +
    'M3.7 18.2a2 2 0 1 0 0 4 2 2 0 0 0 0-4z',
  shield:
    'M12 1.8c2.7 1.8 5.6 2.7 8.7 2.8.3 8-2.2 14.2-8.7 17.7-6.5-3.5-9-9.7-8.7-17.7C6.4 4.5 9.3 3.6 12 1.8zM12 5v13.9c4.2-2.7 6-6.7 6-11.9-2.1-.2-4.1-.9-6-2z',
  dodge: 'M14.2 1.5 4.2 13.6h6L8 22.5 19.8 9.6h-6.6z',
  spark: 'M12 1c1 6.9 4.1 10 11 11-6.9 1-10 4.1-11 11-1-6.9-4.1-10-11-11 6.9-1 10-4.1 11-11z',
};

export const keyIcon = (name: BattleKey['icon']): SVGSVGElement =>
  svgElement('svg', { viewBox: '0 0 24 24' }, svgElement('path', { d: RC_ICONS[name], 'fill-rule': 'evenodd' }));
