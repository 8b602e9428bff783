import { expect, test } from 'vitest';
import { Projection } from '../../map/earth/geo';
import type { LonLat } from '../../map/file/types';
import type { FeatureGeometry, FeatureProperties, TileFeature } from '../../map/tiles/types';
import { chooseLabels, labelPoint, LABEL_DEFAULTS, NameIndex, type NamedPoint } from './labelchoice';

const proj = new Projection(47.5, 19);
const options = {
  ...LABEL_DEFAULTS,
  groups: ['roads'],
  minorRoads: ['residential'],
  maxPerTile: 2,
  maxPerTileMinor: 3,
};

function feature(geometry: FeatureGeometry, properties: Partial<FeatureProperties> = {}): TileFeature {
  return { type: 'Feature', geometry, properties: { g: 'roads', s: 'primary', area: false, ...properties } };
}

const road = (name: string, metresEast = 0, s = 'primary') =>
  feature({ type: 'Point', coordinates: [proj.lon(metresEast), 47.5] }, { name, s });

const texts = (features: TileFeature[], detail = false, names = new NameIndex<NamedPoint>()) =>
  chooseLabels(features, proj, names, options, detail, 17).map(({ text }) => text);

test('minor streets are named only with detail, and a tile names only its first features', () => {
  const town = [road('Mill Lane', 0, 'residential'), road('High Street'), road('Ford Road'), road('Kiln Road')];
  expect(texts(town)).toEqual(['High Street', 'Ford Road']);
  expect(texts(town, true)).toEqual(['Mill Lane', 'High Street', 'Ford Road']);
});

test('a road without a name is called by its number; other groups are not named', () => {
  const numbered = feature({ type: 'Point', coordinates: [19, 47.5] }, { ref: 'M7' });
  const lake = feature({ type: 'Point', coordinates: [19, 47.5] }, { g: 'water', name: 'Blue Lake' });
  expect(texts([lake, numbered])).toEqual(['M7']);
});

test('a tunnel leaves its name to the street above', () => {
  const tunnel = feature(
    { type: 'Point', coordinates: [19, 47.5] },
    { name: 'High Street', layer: -1, tags: { tunnel: 'yes' } },
  );
  const street = road('High Street', 20);
  const chosen = chooseLabels([tunnel, street], proj, new NameIndex(), options, false, 17);
  expect(chosen.map((choice) => choice.feature)).toEqual([street]);
});

test('the same name is repeated only beyond its distance, within a tile and across tiles', () => {
  const apart = proj.mpp(17) * options.dedupePx;
  expect(texts([road('High Street'), road('High Street', 0.9 * apart)])).toEqual(['High Street']);
  expect(texts([road('High Street'), road('High Street', 1.1 * apart)])).toHaveLength(2);

  const names = new NameIndex<NamedPoint>();
  const other = { text: 'High Street', world: { x: -0.5 * apart, z: 0 } };
  names.add(other);
  expect(texts([road('High Street')], false, names)).toEqual([]);
  names.remove(other);
  expect(texts([road('High Street')], false, names)).toEqual(['High Street']);
});

const line: LonLat[] = [
  [0, 0],
  [1, 0],
  [2, 1],
  [3, 0],
];
test.each<[FeatureGeometry, LonLat]>([
  [{ type: 'LineString', coordinates: line }, [2, 1]],
  [{ type: 'MultiLineString', coordinates: [line, [[9, 9]]] }, [2, 1]],
  [{ type: 'Polygon', coordinates: [line, [[9, 9]]] }, [1.5, 0.25]],
  [{ type: 'MultiPolygon', coordinates: [[line], [[[9, 9]]]] }, [1.5, 0.25]],
])('a name stands in the middle of its first line or outline: %o', (geometry, point) => {
  expect(labelPoint(feature(geometry))).toEqual(point);
  expect(labelPoint(feature(geometry, { label: [5, 5] }))).toEqual([5, 5]);
});
