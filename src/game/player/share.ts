import { clamp } from '../../map/earth/geo';

/** Whether the player still has enough of something that runs out, such as health or elixir. */
export type Standing = 'ok' | 'warn' | 'low';

/** The fraction that is left; 0 when `max` is 0. */
export const shareOf = (n: number, max: number): number => (max > 0 ? clamp(n / max, 0, 1) : 0);

export function standingOf(share: number, { low, warn }: Record<'low' | 'warn', number>): Standing {
  if (share <= low) return 'low';
  return share <= warn ? 'warn' : 'ok';
}

export const percent = (share: number): string => `${(share * 100).toFixed(1)}%`;
