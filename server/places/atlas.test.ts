import { expect, test } from 'vitest';
import { rng } from '../../src/foundation/rng';
import { createAtlas, type Box } from './atlas';

test('an answer has the places within the box, whatever changed since the last one', () => {
  const random = rng(7);
  const atlas = createAtlas();
  const places = new Map<string, { lon: number; lat: number }>();
  // Around the point where both coordinates change their sign; many lie on a cell's edge.
  const draw = () => Math.round((random() - 0.5) * 40) / 20;

  for (let round = 0; round < 300; round++) {
    const key = `mill ${round % 100}`;
    const place = { lon: draw(), lat: draw() };
    if (random() < 0.2) {
      atlas.remove(key);
      places.delete(key);
    } else {
      atlas.put(key, { ...place, json: JSON.stringify({ key, ...place }) });
      places.set(key, place);
    }
    const [west, south] = [draw(), draw()];
    const box: Box = [west, south, west + random(), south + random()];
    const answer = JSON.parse(atlas.answer(box).toString()) as { places: { key: string }[] };
    const expected = [...places].filter(([, { lon, lat }]) => {
      return lon >= box[0] && lat >= box[1] && lon <= box[2] && lat <= box[3];
    });
    expect(answer.places.map((found) => found.key).toSorted()).toEqual(expected.map(([name]) => name).toSorted());
  }
});
