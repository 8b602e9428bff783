import { expect, test } from 'vitest';
import { CONFIG } from '../foundation/config/config';
import type { TreeKind, WaterKind } from '../foundation/config/config.activities';
import { type ItemId, ITEMS } from '../foundation/config/config.items';
import { rng } from '../foundation/rng';
import { halat } from './fishing/horgaszat';
import * as handcar from './handcar/hajtany';
import * as harvest from './harvest/aratas';
import { chestItem } from './maze/labirintus';
import * as woodcut from './woodcutting/favagas';

const waters: WaterKind[] = ['to', 'mocsar'];
const trees = Object.keys(CONFIG.woodcut.trees) as TreeKind[];
const field = harvest.kezd({ eso: false, szel: 0 });
const chase = handcar.kezd({ eso: false, seed: 1 });

/** The items that a day's activities bring. The chest in the maze may hold any forage item. */
function finds(seed: number): (ItemId | undefined)[] {
  const random = rng(seed);
  const fish = waters.flatMap((water) =>
    (['day', 'dusk', 'night'] as const).map((daypart) => halat(water, daypart, undefined, random)),
  );
  const loot = [
    ...trees.map((tree) => woodcut.zsakmany(woodcut.kezd(tree, { eso: false }), seed)),
    harvest.zsakmany({ ...field, levagott: field.rendek }, seed),
    handcar.zsakmany(chase, seed),
  ];
  return [...fish, ...loot.flatMap(({ targyak }) => Object.keys(targyak) as ItemId[]), chestItem(seed)];
}

test('whatever a bag can hold is found somewhere', () => {
  const found = new Set(Array.from({ length: 1000 }, (_, seed) => finds(seed)).flat());
  expect(ITEMS.filter((item) => !found.has(item))).toEqual([]);
});
