import type { FeatureCategory, FeatureProperties } from '../../map/tiles/types';

/** With a layer below 0 these lie in garages, stations, underpasses and culverts. Few maps call them tunnels. */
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

/** Whether the ground hides something. Many woods, rivers and railways have a layer below 0, too, and lie open. */
export const isBuried = ({ g, s, layer = 0, tags }: FeatureProperties): boolean =>
  layer < 0 && ((tags?.tunnel ?? 'no') !== 'no' || UNDERGROUND.includes(`${g}/${s}`));
