import { expect, test } from 'vitest';
import { MISSIONS, TREASURE, WELL } from '../../src/foundation/config/config.play';
import { PLACE_TYPES } from '../../src/foundation/config/config.placetypes';
import { classifyPoi, classifyWay, type PoiClass } from '../../src/map/tiles/categorize';
import { POINTS, WAYS } from './tags';

/** Categories that never occur: such features are classified as forest, water or park, or are in no map. */
const NEVER_MET = [
  'nature/wood',
  'landuse/forest',
  'water/reservoir',
  'water/basin',
  'landuse/reservoir',
  'landuse/park',
  'poi/generator',
];

const categories = (table: object, classify: (tags: Record<string, string>) => PoiClass) =>
  Object.entries(table as Record<string, string[]>).flatMap(([key, values]) =>
    values.map((value) => {
      const { group, subtype } = classify({ [key]: value });
      return `${group}/${subtype}`;
    }),
  );

test('a map made of OpenStreetMap data keeps all that the game makes places of', () => {
  const kept = [...categories(POINTS, classifyPoi), ...categories(WAYS, classifyWay)];
  const places = Object.values(PLACE_TYPES).flatMap(({ on, match }): readonly string[] => (on ? match : []));
  const wanted = [...places, ...TREASURE.sites, ...WELL.cats, ...MISSIONS.cats];
  expect(wanted.filter((category) => !kept.includes(category))).toEqual(NEVER_MET);
});
