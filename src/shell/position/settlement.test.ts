import { expect, test, vi } from 'vitest';
import type { GeoPoint } from '../../map/earth/geo';
import { Lookup } from './settlement';

const at = (metresNorth: number) => ({ lon: 19, lat: 47 + metresNorth / 110_540 });

/** A lookup whose answers come when the test lets them. */
function lookup() {
  const asked: number[] = [];
  const answers: (() => void)[] = [];
  const find = ({ lat }: GeoPoint) => {
    asked.push(Math.round((lat - 47) * 110_540));
    return new Promise<void>((answer) => answers.push(answer));
  };
  const answer = async () => {
    answers.shift()?.();
    await new Promise((done) => setTimeout(done));
  };
  const names = new Lookup(200, find);
  void names.goOn();
  return { asked, answer, names };
}

test('asks again only after a fair distance, or when forced', async () => {
  const { asked, answer, names } = lookup();
  for (const [metres, force] of [[0], [150], [250], [260, true]] as [number, boolean?][]) {
    void names.ask(at(metres), force);
    await answer();
  }
  expect(asked).toEqual([0, 250, 260]);
});

test('the first fix during the lookup of the start view is not lost', async () => {
  const { asked, answer, names } = lookup();
  void names.ask(at(0), true);
  void names.ask(at(10), true);
  void names.ask(at(20));
  expect(asked).toEqual([0]);
  await answer();
  expect(asked).toEqual([0, 20]);
});

test('a failed lookup doesn’t end the asking', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const find = vi.fn().mockRejectedValueOnce(new Error('no map')).mockResolvedValue(undefined);
  const names = new Lookup(200, find);
  await names.ask(at(0));
  await names.goOn();
  await names.ask(at(300));
  expect(find).toHaveBeenCalledTimes(2);
});
