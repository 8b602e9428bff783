import type { ApiErrorCode } from '../../src/foundation/client/wire';
import { Refusal } from '../core/refusal';

const MINUTE = 60_000;

interface Limit {
  within: number;
  /** Attempts on one account, wherever they come from. */
  account: number;
  /** Attempts from one network address, on whatever account. */
  address: number;
  code: ApiErrorCode;
}

const LIMITS = {
  signIn: { within: 15 * MINUTE, account: 10, address: 100, code: 'too_many_attempts' },
  register: { within: 60 * MINUTE, account: Infinity, address: 50, code: 'too_many_registrations' },
  mail: { within: 15 * MINUTE, account: 5, address: 30, code: 'too_many_attempts' },
} as const satisfies Record<string, Limit>;

type Action = keyof typeof LIMITS;

export interface Attempts {
  /** Counts an attempt, or refuses it when there were too many of late. */
  count(action: Action, account: string, address: string): void;
  /** The attempt succeeded: the account starts afresh. */
  forgive(action: Action, account: string, address: string): void;
}

/** Slows down whoever guesses passwords or floods mailboxes. Kept in memory only. */
export function createAttempts(now: () => number): Attempts {
  const times = {
    signIn: new Map<string, number[]>(),
    register: new Map<string, number[]>(),
    mail: new Map<string, number[]>(),
  };

  function dropOld(action: Action): void {
    const since = now() - LIMITS[action].within;
    for (const [key, list] of times[action]) {
      const recent = list.filter((time) => time > since);
      if (recent.length > 0) times[action].set(key, recent);
      else times[action].delete(key);
    }
  }

  return {
    count(action, account, address) {
      dropOld(action);
      const limit = LIMITS[action];
      const counted = [
        { key: `account ${account}`, most: limit.account },
        { key: `address ${address}`, most: limit.address },
      ].map(({ key, most }) => ({ key, most, list: times[action].get(key) ?? [] }));

      const full = counted.filter(({ list, most }) => list.length >= most);
      if (full.length > 0) {
        const freeAt = Math.max(...full.map(({ list }) => (list[0] ?? 0) + limit.within));
        throw new Refusal(429, limit.code, { retry_after: Math.ceil((freeAt - now()) / 1000) });
      }
      for (const { key, list } of counted) times[action].set(key, [...list, now()]);
    },
    forgive(action, account, address) {
      times[action].delete(`account ${account}`);
      times[action].get(`address ${address}`)?.pop();
    },
  };
}
