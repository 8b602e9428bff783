import { expect, test } from 'vitest';
import { openWorld } from './history';

test('two devices of one player agree in the end, whatever got lost or came late', { timeout: 120_000 }, async () => {
  const world = await openWorld();
  for (let seed = 1; seed <= Number(process.env['N'] ?? 100); seed++) {
    const { ends, written, undone, story } = await world.live(seed);
    const [phone, tablet] = ends;
    const message = `History ${seed}:\n${story.join('\n')}`;
    expect(undone, message).toEqual([]);
    expect(tablet, message).toEqual(phone);
    // Verdicts of the server are the only rows that nobody wrote.
    expect(phone?.written, message).toEqual(expect.arrayContaining(written));
    expect(new Set(phone?.written).size, message).toBe(phone?.written.length);
  }
  await world.close();
});
