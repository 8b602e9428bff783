import { afterEach, expect, test, vi } from 'vitest';
import { element } from '../../foundation/page/element';
import { repul, type RewardFlightOptions } from './flights';

const counter = element('button', {}, 'Coins');
document.body.append(counter);

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const inAir = () => document.querySelectorAll('#fx-reteg > :is(.fx-erme, .fx-xp)');

/** Lets pieces land now, the first ones first. */
function land(count = Infinity): void {
  for (const piece of [...inAir()].slice(0, count)) piece.getAnimations()[0]?.dispatchEvent(new Event('finish'));
}

/** What a flight tells the counter: each part that lands, and the end. */
function fly(fajta: 'coins' | 'xp', n: number, more: Partial<RewardFlightOptions> = {}): (number | 'end')[] {
  const told: (number | 'end')[] = [];
  const hear = { erkezik: (part: number) => told.push(part), vege: () => told.push('end') };
  repul({ fajta, n, honnan: { x: 200, y: 400 }, cel: counter, ...hear, ...more });
  return told;
}

test.each([
  ['coins', 1, 3, [1]],
  ['coins', 5, 3, [2, 2, 1]],
  ['coins', 25, 7, [4, 4, 4, 4, 3, 3, 3]],
  ['coins', 400, 10, Array<number>(10).fill(40)],
  ['coins', 2.6, 3, [1, 1, 1]],
  ['xp', 24, 3, [8, 8, 8]],
  ['xp', 100, 7, [15, 15, 14, 14, 14, 14, 14]],
] as const)('%s: %d fly in %d pieces and add up', (fajta, n, pieces, parts) => {
  const told = fly(fajta, n);
  expect([told, inAir().length]).toEqual([[], pieces]);
  land();
  expect([told, inAir().length]).toEqual([[...parts, 'end'], 0]);
});

test('a flight that hangs in the air on a hidden page pays the rest, and ends once', () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const told = fly('coins', 25);
  land(2);
  vi.advanceTimersByTime(2600);
  expect(told).toEqual([4, 4, 17, 'end']);
  land();
  expect(told).toEqual([4, 4, 17, 'end']);
});

test('what can’t fly is paid at once', () => {
  expect(fly('coins', -3)).toEqual([0, 'end']);
  expect(fly('coins', 7, { honnan: undefined })).toEqual([7, 'end']);
  expect(fly('coins', 7, { cel: element('i') })).toEqual([7, 'end']);
  vi.spyOn(window, 'matchMedia').mockReturnValue({ matches: true } as MediaQueryList);
  expect(fly('xp', 7)).toEqual([7, 'end']);
});
