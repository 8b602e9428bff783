/*
 * Maps each habitat to a function that gives the address of its picture at a time of day. The
 * record type makes a new habitat without an entry a compile error.
 */
import { CONFIG } from '../../foundation/config/config';
import type { Habitat } from '../../foundation/config/config.items';
import type { Daypart } from '../../foundation/config/types';
import { inLight, sceneryUrl } from '../../stages/scenery/pictures';

/** The picture of the land where the player searches. */
export const LAND_URLS: Record<Habitat, (daypart: Daypart) => string> = {
  forest: (daypart) => sceneryUrl('forest', daypart),
  wetland: (daypart) => sceneryUrl('swamp', daypart),
  lake: (daypart) => sceneryUrl('topart', daypart),
  // Reads its picture from the settings at each call.
  farmland: (daypart) => inLight(CONFIG.harvest.art.hatter, daypart),
  cave: (daypart) => sceneryUrl('cave', daypart),
  park: (daypart) => sceneryUrl('tisztas', daypart),
};
