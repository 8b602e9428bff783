import { CONFIG } from '../../foundation/config/config';
import { dayRecord } from '../../foundation/day';
import { asTexts } from '../../foundation/stored';
import { onePerCell, positionKey, type ForbiddenGround } from '../../map/earth/cells';
import type { SiteRecord } from '../../map/worker/messages';
import type { Unplaced, WellPlace } from '../types';

export interface WellOptions extends ForbiddenGround {
  now?: number;
}

/** The wells that the player has drawn from today. */
const drawn = dayRecord<{ kutak: string[] }>({
  name: 'wells',
  date: 'nap',
  read: ({ kutak }) => ({ kutak: asTexts(kutak) }),
});

export const cfg = () => CONFIG.well;

export const enabled = (): boolean => cfg().enabled;

/** The wells at these sites: at most one in a cell, the same for every player. */
export function points(sites: readonly SiteRecord[], { now, ...ground }: WellOptions = {}): Unplaced<WellPlace>[] {
  const { cats, cellMeters } = cfg();
  if (!enabled()) return [];
  const wells = sites
    .filter(({ cat }) => cats.includes(cat))
    .map(({ cat, name, lon, lat }) => {
      const key = `w|${positionKey({ lon, lat })}`;
      return { type: 'well' as const, key, name: name.trim(), cat, lon, lat, kesz: merult(key, now) };
    });
  return onePerCell(wells, cellMeters, ground);
}

/** The litres of one draw for a flask of this size. */
export const merites = (elixirMax: number): number => Math.max(1, Math.round((elixirMax || 0) * cfg().share));

export const merult = (key: string, now?: number): boolean => drawn.get(now).kutak.includes(key);

/** Records that the player drew from this well today. Don't call this when the flask was full and took nothing. */
export function jegyez(key: string, now?: number): void {
  if (!merult(key, now)) drawn.set({ kutak: [...drawn.get(now).kutak, key] }, now);
}
