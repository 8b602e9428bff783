import { CONFIG } from '../../foundation/config/config';

/** The health after `ms` of healing that began at `hp`. Healing from 0 to full health takes `fullMs` at every level. */
export const healthAfter = (hp: number, max: number, ms: number): number =>
  Math.min(max, Math.floor(hp + (ms * max) / Math.max(1000, CONFIG.progress.heal.fullMs)));
