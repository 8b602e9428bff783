import { expect, test } from 'vitest';
import type { BaseSea, CollectResult, LonLat, MapContent, MapPoi, MapWay, Tags } from '../file/types';
import { pixelOf } from './thinning';
import { buildPoiTile, buildTile, tileBBox } from './tilebuild';
import type { TileFeature } from './types';

const [Z, X, Y] = [14, 8800, 5700];
const BOX = tileBBox(Z, X, Y);
const WEST = BOX.minLon + 0.001;
const SOUTH = BOX.minLat + 0.001;

function map(parts: Partial<CollectResult>): MapContent {
  const nothing = { pois: [], ways: [], bases: [], baseZoom: 14, ziIndex: 0, tileCount: 1, truncated: false };
  return { collect: () => ({ ...nothing, ...parts }) };
}

function way(tags: Tags, ring: LonLat[], more: Partial<MapWay> = {}): MapWay {
  return { layer: 0, tags, geometry: [[ring]], minZ: 0, ...more };
}

/** A closed outline, measured in degrees. */
function outline(width: number, height: number, west = WEST, south = SOUTH): LonLat[] {
  return [
    [west, south],
    [west + width, south],
    [west + width, south + height],
    [west, south + height],
    [west, south],
  ];
}

function poi(tags: Tags, name?: string): MapPoi {
  return { lat: SOUTH, lon: WEST, layer: 0, tags, minZ: 0, ...(name && { name }) };
}

function build(dz: number, parts: Partial<CollectResult>) {
  return buildTile(map(parts), Z, X, Y, dz);
}

test.each<[Tags, number, number, { kept: number[]; dropped: number[] }]>([
  [{ highway: 'motorway_link' }, 100, 100, { kept: [9, 13, 14, 17], dropped: [] }],
  [{ highway: 'secondary_link' }, 100, 100, { kept: [14], dropped: [9, 13] }],
  [{ highway: 'footway' }, 100, 100, { kept: [15], dropped: [14] }],
  [{ highway: 'residential' }, 2, 1, { kept: [16], dropped: [14, 15] }],
  [{ highway: 'residential' }, 1, 1, { kept: [], dropped: [14, 17] }],
  [{ railway: 'rail' }, 100, 100, { kept: [12, 13], dropped: [11] }],
  [{ building: 'yes' }, 12, 3, { kept: [15, 16, 17], dropped: [13, 14] }],
  [{ building: 'yes' }, 10, 10, { kept: [17], dropped: [15, 16] }],
  [{ man_made: 'pier' }, 100, 100, { kept: [15], dropped: [13, 14] }],
  [{ natural: 'water' }, 5, 5, { kept: [14], dropped: [13] }],
  [{ landuse: 'forest' }, 50, 50, { kept: [14], dropped: [13] }],
  [{ landuse: 'forest' }, 70, 10, { kept: [9, 13], dropped: [] }],
  [{ boundary: 'administrative', admin_level: '7' }, 100, 100, { kept: [12, 13], dropped: [11] }],
  [{ boundary: 'administrative' }, 100, 100, { kept: [14], dropped: [9, 13] }],
])('culling %j, %i × %i px', (tags, width, height, { kept, dropped }) => {
  const culled = (dz: number) => {
    const pixel = pixelOf(dz);
    return build(dz, { ways: [way(tags, outline(width * pixel, height * pixel))] }).meta.culled;
  };
  expect(kept.map(culled)).toEqual(kept.map(() => 0));
  expect(dropped.map(culled)).toEqual(dropped.map(() => 1));
});

test.each<[string, MapPoi, { first: number }]>([
  ['a hamlet', poi({ place: 'hamlet' }), { first: 14 }],
  ['a museum', poi({ tourism: 'museum' }), { first: 14 }],
  ['a named bakery', poi({ shop: 'bakery' }, 'Crumbs'), { first: 15 }],
  ['a bakery named by its tags alone', poi({ shop: 'bakery', name: 'Crumbs' }), { first: 16 }],
])('%s shows from its zoom on', (_, point, { first }) => {
  const shown = [13, 14, 15, 16, 17].filter((dz) => build(dz, { pois: [point] }).features.length);
  expect(shown[0]).toBe(first);
  expect(shown.at(-1)).toBe(17);
});

test('a way that touches the tile stays, one beyond its edge goes', () => {
  const touching = outline(0.01, 0.01, Math.floor(BOX.minLon * 1e6) / 1e6 - 0.01 + 1e-6);
  const beyond = outline(0.01, 0.01, BOX.minLon - 0.011);
  const { features, meta } = build(17, { ways: [touching, beyond].map((ring) => way({ landuse: 'meadow' }, ring)) });
  expect(features).toHaveLength(1);
  expect(meta.culled).toBe(1);
});

test('surfaces are closed and rounded; what cannot be one is left out uncounted', () => {
  const open = outline(0.0100004, 0.01).slice(0, 4);
  const corner = open.slice(0, 3);
  const wood = way({ natural: 'wood' }, [], { geometry: [[open, corner], [corner]] });
  const { features, meta } = build(17, {
    ways: [wood, way({ natural: 'wood' }, corner), way({ highway: 'path' }, [])],
  });
  const rounded = open.map((point) => point.map((degrees) => Number(degrees.toFixed(6))));
  const closed = [...rounded, rounded[0]];
  const hole = [...rounded.slice(0, 3), rounded[0]];
  expect(features.map((f) => f.geometry)).toEqual([{ type: 'Polygon', coordinates: [closed, hole] }]);
  expect(meta.culled).toBe(0);
});

test('a feature carries what the drawing needs, and nothing empty', () => {
  const road = way({ highway: 'primary', layer: '-1', name: 'Old Road', lanes: '2' }, outline(0.01, 0.01), {
    ref: 'B 7',
    layer: 2,
    label: [9.12345678, 47.1],
  });
  const level = way({ highway: 'primary', layer: '0' }, outline(0.01, 0.01), { layer: 2 });
  const [first, second] = build(17, { ways: [road, level] }).features;
  expect(first?.properties).toEqual({
    g: 'roads',
    s: 'primary',
    area: false,
    name: 'Old Road',
    ref: 'B 7',
    layer: -1,
    label: [9.123457, 47.1],
    tags: { name: 'Old Road', highway: 'primary', layer: '-1' },
  });
  expect(second?.properties).toEqual({
    g: 'roads',
    s: 'primary',
    area: false,
    tags: { highway: 'primary', layer: '0' },
  });
});

/** One of the smaller base tiles along the tile's north edge. */
function base(column: number, water: boolean): BaseSea {
  return { bbox: tileBBox(Z + 1, 2 * X + column, 2 * Y), water, coast: [] };
}

test('the sea comes in one piece for each base tile that has any', () => {
  const { features } = build(17, { bases: [base(0, true), base(1, false), base(1, true), base(2, true)] });
  expect(features.map((f) => f.properties)).toEqual([
    { g: 'water', s: 'sea', area: true },
    { g: 'water', s: 'sea', area: true },
  ]);
  expect(features.map(westEdge)).toEqual([BOX.minLon, (BOX.minLon + BOX.maxLon) / 2].map((lon) => +lon.toFixed(6)));
});

function westEdge({ geometry }: TileFeature): number | undefined {
  return geometry.type === 'Polygon' ? geometry.coordinates[0]?.[0]?.[0] : undefined;
}

test('places are chosen by category alone, whatever their size', () => {
  const parts = {
    ways: [way({ building: 'chapel' }, outline(1e-5, 1e-5)), way({ building: 'chapel' }, outline(1e-5, 1e-5, 0))],
    pois: [poi({ amenity: 'pharmacy' }), poi({ amenity: 'bank' })],
  };
  const names = (...want: `${'poi' | 'buildings'}/${string}`[]) =>
    buildPoiTile(map(parts), Z, X, Y, 17, new Set(want)).map((f) => f.properties.s);
  expect(names('poi/pharmacy', 'buildings/chapel')).toEqual(['chapel', 'pharmacy']);
  expect(names()).toEqual([]);
});
