import { expect, test } from 'vitest';
import type { LonLat, Tags } from '../file/types';
import { classifyPoi, classifyWay, wayIsArea } from './categorize';

const OPEN: LonLat[] = [
  [0, 0],
  [1, 0],
  [1, 1],
  [0, 1],
];
const CLOSED: LonLat[] = [...OPEN, [0, 0]];

test.each<[Tags, string, 'surface' | 'surface when closed' | 'line']>([
  [{ natural: 'water', water: 'lake' }, 'water/water', 'surface'],
  [{ water: 'lake' }, 'water/lake', 'surface'],
  [{ waterway: 'river', natural: 'water' }, 'water/river', 'line'],
  [{ waterway: 'riverbank' }, 'water/riverbank', 'surface'],
  [{ landuse: 'reservoir' }, 'water/water', 'surface'],
  [{ natural: 'wetland' }, 'water/wetland', 'surface'],
  [{ natural: 'wetland', water: 'pond' }, 'water/pond', 'surface'],
  [{ natural: 'coastline', waterway: 'river' }, 'water/coastline', 'line'],
  [{ highway: 'motorway_link' }, 'roads/motorway-link', 'line'],
  [{ highway: 'pedestrian', area: 'yes' }, 'roads/pedestrian', 'surface'],
  [{ railway: 'rail', building: 'yes' }, 'railway/rail', 'line'],
  [{ building: 'yes', highway: '' }, 'buildings/yes', 'surface'],
  [{ 'building:part': 'yes' }, 'buildings/part', 'surface'],
  [{ natural: 'wood' }, 'nature/forest', 'surface'],
  [{ natural: 'bare_rock' }, 'nature/bare-rock', 'surface'],
  [{ leisure: 'park', landuse: 'grass' }, 'nature/park', 'surface'],
  [{ leisure: 'pitch' }, 'landuse/pitch', 'surface'],
  [{ amenity: 'parking' }, 'landuse/parking', 'surface'],
  [{ amenity: 'cafe' }, 'other/unknown', 'surface when closed'],
  [{ boundary: 'administrative', admin_level: '8' }, 'boundary/admin-8', 'surface when closed'],
  [{ boundary: 'administrative' }, 'boundary/admin-x', 'surface when closed'],
  [{ barrier: 'fence' }, 'other/barrier-fence', 'line'],
  [{ aeroway: 'runway' }, 'other/aeroway-runway', 'surface when closed'],
  [{ aeroway: 'apron' }, 'other/aeroway-apron', 'surface'],
  [{ man_made: 'pier' }, 'other/man_made-pier', 'surface when closed'],
])('the way %j is %s, a %s', (tags, category, shape) => {
  const cls = classifyWay(tags);
  expect(`${cls.group}/${cls.subtype}`).toBe(category);
  expect(wayIsArea(cls, tags, CLOSED)).toBe(shape !== 'line');
  expect(wayIsArea(cls, tags, OPEN)).toBe(shape === 'surface');
});

test.each<[Tags, string]>([
  [{ amenity: 'place_of_worship', place: 'village' }, 'poi/place-of-worship'],
  [{ place: 'village', historic: 'castle' }, 'places/village'],
  [{ amenity: '', shop: ' Café ' }, 'poi/caf'],
  [{ name: 'Lonely' }, 'poi/other'],
])('the point %j is %s', (tags, category) => {
  const { group, subtype } = classifyPoi(tags);
  expect(`${group}/${subtype}`).toBe(category);
});
