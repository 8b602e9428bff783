import { avatarStamp } from '../game/avatar/avatar';
import * as bag from '../game/bag/inventory';
import { exportAll } from '../game/chronicle/exchange';
import { progress } from './progress';

/**
 * A short text that changes with everything that the server stores, so that other code needn't report its changes.
 * The inbox isn't part of it, since the inbox itself knows what the server lacks.
 */
export function fingerprint(): string {
  // The streak is left out. It changes without the other values only at a day's first visit, which the engine sends in
  // any case.
  const { streak: _, guards, eagle, missions, ...values } = progress();
  return [
    JSON.stringify(values),
    guards.pool,
    Object.keys(guards.places).length,
    exportAll().length,
    bag.total(),
    avatarStamp(),
    eagle,
    missions.rev,
  ].join('|');
}
