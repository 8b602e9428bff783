import { readFileSync } from 'node:fs';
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
