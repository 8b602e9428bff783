import { asMoment } from '../../foundation/bounds';
import { announce } from '../../foundation/events';
import { registerClear, storedRecord } from '../../foundation/stored';

declare module '../../foundation/events' {
  interface AppEvents {
    /** The time at which the eagle's eye closes changed, also on another device. */
    'kestrine:eagle': undefined;
  }
}

export const HOUR_MS = 3_600_000;

const expiry = storedRecord({ name: 'eagle', read: asMoment });

function write(ms: number): void {
  expiry.set(ms);
  announce('kestrine:eagle');
}

/** When the eagle's eye closes, in milliseconds since 1970; 0 without one. */
export const until = (): number => expiry.get() ?? 0;

export const remainMs = (now = Date.now()): number => Math.max(0, until() - now);

export const active = (now = Date.now()): boolean => until() > now;

/** Opens the eagle's eye for whole hours. If it is still open, they are added to the time left. */
export function add(hours = 1, now = Date.now()): number {
  const end = Math.max(until(), now) + Math.max(1, Math.floor(hours) || 1) * HOUR_MS;
  write(end);
  return end;
}

/** Takes over the server's expiry when it is later. */
export function adopt(remote: unknown): boolean {
  const end = asMoment(typeof remote === 'string' ? Number(remote) : remote) ?? 0;
  if (end <= until()) return false;
  write(end);
  return true;
}

export function clear(): void {
  expiry.clear();
  announce('kestrine:eagle');
}

registerClear(clear, 'eagle');
