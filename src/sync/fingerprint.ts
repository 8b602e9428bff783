import { avatarStamp } from '../game/avatar/avatar';
import * as bag from '../game/bag/inventory';
import { exportAll } from '../game/chronicle/exchange';
import { progress } from './progress';

/**
 * A short text that changes with everything the server keeps, so that no room has to tell of its changes. Only the inbox
 * knows by itself what the server lacks.
 */
export function fingerprint(): string {
  // The engine sends each day's visit, which changes the streak alone.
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
