import { isMine, isOwned } from '../game/chronicle/owner';
import type { MapPlace } from '../places/types';
import { artIcon } from '../windows/pictures';

const FLAGS = { free: 'szurke', mine: 'zold', theirs: 'voros' } as const;

/** Whether the place is free, the player's or a rival's. */
export function holderOf(place: MapPlace): keyof typeof FLAGS {
  if (isMine(place)) return 'mine';
  return isOwned(place) ? 'theirs' : 'free';
}

/** The flag that flies over the place. */
export const flagOf = (place: MapPlace): HTMLImageElement => artIcon(`ui/zaszlo-${FLAGS[holderOf(place)]}`);
