import type { Daypart } from '../../foundation/config/types';

/** Wood that was just cut, in the light of the hour: at the bark, deep in the notch, and its shaded upper side. */
export const FRESH: Record<Daypart, { FA: string; FA_MELY: string; FA_ARNY: string }> = {
  day: { FA: '#a87c4c', FA_MELY: '#5a3a1c', FA_ARNY: '#3a2412' },
  dusk: { FA: '#7c5a44', FA_MELY: '#40291c', FA_ARNY: '#2c1c14' },
  night: { FA: '#54463a', FA_MELY: '#2a2018', FA_ARNY: '#1c1612' },
};
