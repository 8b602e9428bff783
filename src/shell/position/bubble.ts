import { button, element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { clamp } from '../../map/earth/geo';
import type { TileFeature } from '../../map/tiles/types';
import { keepGesturesFromMap } from '../../windows/window';
import './bubble.css';

const GAP = 12;
const EDGE = 8;
/** Room for the bubble at the right and the lower edge of the map. */
const ROOM = { w: 260, h: 150 };

/** Where the bubble of a tap stands, in pixels of the map. */
export const bubbleAt = (x: number, y: number, map: { width: number; height: number }) => ({
  left: clamp(x + GAP, EDGE, Math.max(EDGE, map.width - ROOM.w)),
  top: clamp(y + GAP, EDGE, Math.max(EDGE, map.height - ROOM.h)),
});

/** The title of a feature: its name, else its reference number, else its kind. */
export const featureTitle = ({ properties: { name, ref, g } }: TileFeature): string => name || ref || t(`group.${g}`);

export type ShowInfo = (feature: TileFeature | undefined, clientX: number, clientY: number) => void;

/**
 * Adds the bubble that names a tapped feature. The returned function shows the bubble, or hides it without a feature.
 */
export function infoBubble(host: HTMLElement): ShowInfo {
  const body = element('span', { id: 'info-body' });
  const bubble = element('div', { id: 'feature-info', attributes: { hidden: true, role: 'status' } }, body);
  const hide = () => void (bubble.hidden = true);
  bubble.append(button('×', hide, { id: 'info-close', attributes: { title: t('info.close') } }));
  keepGesturesFromMap(bubble);
  host.append(bubble);

  return (feature, clientX, clientY) => {
    if (!feature) {
      hide();
      return;
    }
    const map = host.getBoundingClientRect();
    const { left, top } = bubbleAt(clientX - map.left, clientY - map.top, map);
    body.textContent = featureTitle(feature);
    bubble.style.left = `${left}px`;
    bubble.style.top = `${top}px`;
    bubble.hidden = false;
  };
}
