import { existsSync, readdirSync } from 'node:fs';
import { parse } from 'node:path';
import { expect, test } from 'vitest';
import { activityPictures } from '../../src/activities/pictures';
import { CONFIG } from '../../src/foundation/config/config';

test('every picture of the activities can be fetched ahead, and none that is missing', () => {
  const listed = activityPictures();
  const folders = ['aratas', 'favagas', 'hajtany', 'horgaszat', 'maze'].map((name) => `icons/${name}/`);
  const there = folders.flatMap((folder) => readdirSync(`public/${folder}`).map((file) => folder + file));
  expect(there.filter((file) => !listed.includes(file))).toEqual([]);
  expect(listed.filter((file) => !existsSync(`public/${file}`))).toEqual([]);
});

test('every type of place that shows has a pin and a cover: tools/art/pins.ts and scenes/make.ts paint them', () => {
  const { coverDir, coverExt, types } = CONFIG.poi;
  const pictures = Object.values(types)
    .filter(({ on }) => on)
    .flatMap(({ icon }) => [`icons/poi/${icon}`, coverDir + parse(icon).name + coverExt]);
  expect(pictures.filter((file) => !existsSync(`public/${file}`))).toEqual([]);
});
