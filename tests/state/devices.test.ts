import { expect, test } from 'vitest';
import { openWorld } from './history';

test('two devices of one player agree in the end, whatever got lost or came late', async () => {
  const world = await openWorld();
  for (let seed = 1; seed <= 150; seed++) {
    const { ends, written, faults, earned, sums, held, story } = await world.live(seed);
    const [phone, tablet] = ends;
    const message = `History ${seed}:\n${story.join('\n')}`;
    expect(faults, message).toEqual([]);
    expect(tablet, message).toEqual(phone);
    expect(phone?.mine, message).toEqual(held);
    expect(phone?.written, message).toEqual(expect.arrayContaining(written));
    expect(new Set(phone?.written).size, message).toBe(phone?.written.length);
    for (const sum of sums) expect(sum, message).toMatchObject(earned);
  }
  await world.close();
});
