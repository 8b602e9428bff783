import type { FeatureTags } from '../country';

/** From which zoom each kind of feature is in the file; the first row that matches decides. */
const SHOWN_FROM: [key: string, values: string[], zoom: number][] = [
  ['natural', ['coastline'], 0],
  ['place', ['city', 'town'], 6],
  ['place', ['village', 'suburb'], 10],
  ['place', [], 12],
  ['highway', ['motorway', 'trunk', 'primary'], 8],
  ['highway', ['secondary', 'motorway_link', 'trunk_link'], 9],
  ['highway', ['tertiary'], 10],
  ['highway', ['residential', 'unclassified', 'living_street'], 13],
  ['highway', [], 14],
  ['railway', ['rail'], 10],
  ['waterway', ['river'], 9],
  ['waterway', [], 12],
  ['natural', ['water'], 9],
  ['landuse', ['forest'], 9],
  ['landuse', ['residential', 'farmland', 'orchard', 'vineyard', 'meadow', 'industrial'], 11],
  ['natural', ['wetland', 'scrub', 'heath', 'grassland'], 11],
  ['boundary', [], 10],
  ['landuse', [], 13],
  ['leisure', [], 13],
  ['building', ['church', 'castle', 'hospital'], 14],
  ['building', [], 15],
];

/** The zoom for features without a row, such as most points of interest. */
const SHOWN_CLOSE = 14;

export function shownFrom(tags: FeatureTags): number {
  const row = SHOWN_FROM.find(([key, values]) => {
    const value = tags[key];
    return value !== undefined && (!values.length || values.includes(String(value)));
  });
  return row?.[2] ?? SHOWN_CLOSE;
}
