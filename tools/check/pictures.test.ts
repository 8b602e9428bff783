import { existsSync, readdirSync } from 'node:fs';
import { expect, test } from 'vitest';
import { activityPictures } from '../../src/activities/pictures';

test('every picture of the activities can be fetched ahead, and none that is missing', () => {
  const listed = activityPictures();
  const folders = ['aratas', 'favagas', 'hajtany', 'horgaszat', 'maze'].map((name) => `icons/${name}/`);
  const there = folders.flatMap((folder) => readdirSync(`public/${folder}`).map((file) => folder + file));
  expect(there.filter((file) => !listed.includes(file))).toEqual([]);
  expect(listed.filter((file) => !existsSync(`public/${file}`))).toEqual([]);
});
