import { readFileSync } from 'node:fs';
import { type KeyframeTrack, Quaternion } from 'three';
import { MeshoptDecoder } from 'three/examples/jsm/libs/meshopt_decoder.module.js';
import { GLTFLoader } from 'three/examples/jsm/loaders/GLTFLoader.js';
import { expect, test } from 'vitest';
import { CONFIG } from '../../src/foundation/config/config';
import { isGlb } from '../../src/stages/models/glb';
import { sizesIn } from './models';
import { isShell } from './offline';

const FOLDER = 'public/models/enemies';
const { enemyPool, enemies, models } = CONFIG;

test('every enemy has a whole model with all its clips, which only its first battle downloads', () => {
  const files = [models.fallback, ...new Set(Object.values(enemyPool).flat())].map((id) => `${id}.glb`);
  expect(Object.keys(sizesIn(FOLDER)).toSorted()).toEqual(files.toSorted());
  for (const file of files) {
    const bytes = new Uint8Array(readFileSync(`${FOLDER}/${file}`));
    expect(isGlb(bytes.buffer), file).toBe(true);
    const json = new TextDecoder().decode(bytes.subarray(20, 20 + new DataView(bytes.buffer).getUint32(12, true)));
    const { animations } = JSON.parse(json) as { animations: { name: string }[] };
    expect(
      animations.map(({ name }) => name),
      file,
    ).toEqual(expect.arrayContaining(Object.values(enemies.pool.clips)));
    expect(isShell(`models/enemies/${file}`)).toBe(false);
  }
});

/** The widest turn of a joint from one key to the next, in degrees. */
function widest({ times, values }: KeyframeTrack): number {
  const turns = Array.from(times, (_, key) => new Quaternion().fromArray(values, 4 * key));
  return Math.max(...turns.map((turn, key) => (turn.angleTo(turns[key - 1] ?? turn) * 180) / Math.PI));
}

test('no arm or leg turns over between two keys: it would fly off on its way', async () => {
  const loader = new GLTFLoader().setMeshoptDecoder(MeshoptDecoder);
  const flying: string[] = [];
  for (const file of Object.keys(sizesIn(FOLDER))) {
    const { animations } = await loader.parseAsync(new Uint8Array(readFileSync(`${FOLDER}/${file}`)).buffer, '');
    for (const { name, tracks } of animations) {
      const limbs = tracks.filter((track) => /^(Upper|Lower)(Arm|Leg)[LR]\.quaternion$/.test(track.name));
      if (limbs.some((limb) => widest(limb) > 120)) flying.push(`${file} ${name}`);
    }
  }
  expect(flying).toEqual([]);
});
