import { asCount } from '../foundation/bounds';
import type { Sums } from '../foundation/client/wire';
import { isRecord } from '../foundation/stored';

type Counts = Record<string, number>;

const PURSE = ['coins', 'elixir', 'hired', 'spent'] satisfies (keyof Sums['purse'])[];

const isCount = (value: unknown) => Number.isInteger(value) && asCount(value) === value;

export const isCounts = (value: unknown): value is Counts => isRecord(value) && Object.values(value).every(isCount);

/** Sums from the device's store or from the server; nothing when one of the numbers can't be right. */
export function readSums(value: unknown): Sums | undefined {
  if (!isRecord(value)) return undefined;
  const { purse, items, spent } = value;
  const isWhole = isCounts(purse) && PURSE.every((name) => name in purse);
  return isWhole && isCounts(items) && isCounts(spent) ? ({ purse, items, spent } as Sums) : undefined;
}

/** Adds what changed between `from` and `to`. No amount falls below 0: whoever has too little pays what there is. */
const add = (total: Counts, from: Counts, to: Counts) =>
  Object.fromEntries(
    Object.keys({ ...total, ...to }).map((name) => {
      return [name, Math.max(0, (total[name] ?? 0) + (to[name] ?? 0) - (from[name] ?? 0))];
    }),
  );

/** `total` plus what changed between `from` and `to`. */
export const addUp = (total: Sums, from: Sums, to: Sums): Sums => ({
  purse: add(total.purse, from.purse, to.purse) as Sums['purse'],
  items: add(total.items, from.items, to.items),
  spent: add(total.spent, from.spent, to.spent),
});

const isEqual = (a: Counts, b: Counts) =>
  Object.keys({ ...a, ...b }).every((name) => (a[name] ?? 0) === (b[name] ?? 0));

export const isSame = (a: Sums, b: Sums): boolean =>
  isEqual(a.purse, b.purse) && isEqual(a.items, b.items) && isEqual(a.spent, b.spent);
