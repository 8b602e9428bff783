import type { FeatureTags } from '../country';
import type { Block, Land, Quarter } from '../ground/land';
import { frayed, hills } from '../ground/noise';
import { at, distance, type Point } from '../ground/plane';

export interface Nature {
  seed: string;
  /** Where the woods are and how far they reach, in metres. */
  woods: [middle: Point, reach: number][];
  /** What grows where the soil is at least this good, from about 1 to -1; the best soil comes first. */
  crops: [least: number, use: FeatureTags][];
}

/** Metres from the middle of the town within which players walk: the fields there are smaller. */
const WALK = 3500;

/** Tells for every place away from the houses how the land is divided and used. */
export function countryside({ seed, woods, crops }: Nature): (place: Point, isNearHouses: boolean) => Quarter {
  const [edge, soil] = [hills(`${seed} woods`, 650), hills(`${seed} soil`, 750)];
  const isWooded = (place: Point) =>
    woods.some(([middle, reach]) => distance(middle, place) < reach * (1 + 0.45 * edge(place)));

  const fill = (block: Block, land: Land): void => {
    const goodness = soil(block.middle) + (land.random() - 0.5) * 0.7;
    const use = isWooded(block.middle)
      ? { landuse: 'forest' }
      : (crops.find(([least]) => goodness >= least)?.[1] ?? { natural: 'scrub' });
    const isWild = 'natural' in use || use.landuse === 'forest';
    land.area(isWild ? frayed(block.outline, 22, 55) : block.outline, use);
  };
  const [gardens, fields, farFields] = [130, 225, 420].map((depth) => farmed(depth, fill));
  const wild = wooded(390, fill);
  return (place, isNearHouses) => {
    if (isNearHouses) return gardens ?? wild;
    if (isWooded(place)) return wild;
    return (distance(place, at(0, 0)) < WALK ? fields : farFields) ?? wild;
  };
}

/** Fields about `depth` metres deep and twice as long; tracks divide large pieces of land, hedges small ones. */
const farmed = (depth: number, fill: Quarter['fill']): Quarter => ({
  grain: { depth, length: depth * 2, freedom: 0.7 },
  street: (area) => (area > depth * depth * 9 ? 'track' : 'hedge'),
  fill,
});

const wooded = (depth: number, fill: Quarter['fill']): Quarter => ({
  grain: { depth, length: depth * 1.9, freedom: 0.8 },
  street: (area) => (area > depth * depth * 6 ? 'track' : 'path'),
  fill,
});
