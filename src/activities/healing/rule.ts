import { CONFIG } from '../../foundation/config/config';

/** The health after `ms` of healing that began at `hp`. Everybody heals at the same pace, however hurt. */
export const healthAfter = (hp: number, max: number, ms: number): number =>
  Math.min(max, Math.floor(hp + (ms * max) / Math.max(1000, CONFIG.progress.heal.fullMs)));
