import type { FeatureCategory, FeatureProperties } from '../../map/tiles/types';

/**
 * Kinds of features that are underground if their layer is below 0: in garages, stations, underpasses and culverts. Few
 * of them are tagged as tunnels.
 */
const UNDERGROUND: readonly FeatureCategory[] = [
  'roads/service',
  'roads/footway',
  'roads/steps',
  'roads/corridor',
  'railway/subway',
  'railway/platform',
  'landuse/parking',
  'water/stream',
  'water/canal',
  'water/ditch',
  'water/drain',
];

/**
 * Whether a feature is underground. A layer below 0 isn't enough: many woods, rivers and railways in the open have one.
 */
export const isBuried = ({ g, s, layer = 0, tags }: FeatureProperties): boolean =>
  layer < 0 && ((tags?.tunnel ?? 'no') !== 'no' || UNDERGROUND.includes(`${g}/${s}`));
