import { expect, test } from 'vitest';
import { blessingDay, guardedUntil, judgeClaim, localTime, standingGuards, type Verdict } from './rules';

const DAY = 86_400_000;
const reign = (holder: string, released = 0) => ({ holder, released, since: 1000, claimed_at: 1200 });

test.each<[string, ReturnType<typeof reign> | undefined, number, Verdict]>([
  ['a free place', undefined, 500, 'won'],
  ['a later win takes over', reign('rival'), 1001, 'won'],
  ['an earlier one comes too late', reign('rival'), 999, 'stale'],
  ['of two wins at once the first to arrive stays', reign('rival'), 1000, 'stale'],
  ['also when the rival has left since', reign('rival', 1), 999, 'stale'],
  ['a repeated claim changes nothing, even by a fast clock', reign('me'), 1200, 'held'],
  ['one’s own place, lost and won again', reign('me'), 1201, 'won'],
  ['also when the loss was told', reign('me', 1400), 1500, 'won'],
  ['a claim from before the loss', reign('me', 1400), 1300, 'stale'],
])('%s', (_, last, at, verdict) => expect(judgeClaim(last, 'me', at)).toBe(verdict));

test('guards stand until their time is up, and never longer than they can be hired', () => {
  const until = guardedUntil(99 * DAY, DAY);
  expect(until).toBe(31 * DAY);
  expect(standingGuards(3, until, until - 1)).toEqual({ active: true, n: 3, until: '1970-02-01T00:00:00.000Z' });
  expect(standingGuards(3, until, until)).toEqual({ active: false, n: 0, until: null });
});

test.each([
  ['2025-06-01T05:59:59Z', 'Europe/Budapest', undefined],
  ['2025-06-01T06:00:00Z', 'Europe/Budapest', '2025-06-01'],
  ['2025-06-01T09:59:59Z', 'Europe/Budapest', '2025-06-01'],
  ['2025-06-01T10:00:00Z', 'Europe/Budapest', undefined],
  ['2025-05-31T07:00:00Z', 'Europe/Budapest', undefined],
  ['2025-05-31T22:00:00Z', 'Pacific/Auckland', '2025-06-01'],
  ['2025-06-01T08:00:00Z', 'Nowhere/Land', '2025-06-01'],
  ['2025-06-01T08:00:00Z', '', '2025-06-01'],
])('at %s in %s the blessing is of %s', (moment, zone, day) => {
  expect(blessingDay(localTime(Date.parse(moment), zone))).toBe(day);
});
