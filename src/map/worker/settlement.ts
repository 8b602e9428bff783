import { flatDistance } from '../earth/geo';
import type { MapPoi } from '../file/types';
import { fromEach, sourcesIn, squareAround, type MapSources } from './area';
import type { PlaceOptions, RequestOf, SettlementResult } from './messages';

const WEIGHTS: Record<string, number> = { city: 4, town: 3, village: 2, suburb: 1, hamlet: 0.8 };

/** Enough for the whole square even in Svalbard's settlements, where tiles are small. */
const MOST_BASE_TILES = 1300;

/** The settlement that a point belongs to: a larger one may win over a nearer small one. */
export function handlePlace(
  maps: MapSources,
  { lon, lat, opts = {} }: Pick<RequestOf<'place'>, 'lon' | 'lat' | 'opts'>,
): SettlementResult | null {
  const weights = opts.weights ?? WEIGHTS;
  for (const [zoom, km] of searches(opts)) {
    const square = squareAround(lon, lat, km);
    const pois = fromEach(sourcesIn(maps, square), (map) => map.collect(square, zoom, MOST_BASE_TILES, 'pois').pois);
    const best = nearest(pois, lon, lat, weights);
    if (best) return best;
  }
  return null;
}

/** The searches to try in turn: for villages nearby, then in a wider area for places that show at a low zoom. */
function searches(opts: PlaceOptions): [zoom: number, km: number][] {
  return [
    [opts.zoom || 12, opts.radiusKm || 8],
    [opts.fallbackZoom || 9, opts.fallbackRadiusKm || 60],
  ];
}

function nearest(pois: MapPoi[], lon: number, lat: number, weights: Record<string, number>): SettlementResult | null {
  let best: SettlementResult | null = null;
  let lowest = Infinity;
  for (const poi of pois) {
    const { place = '' } = poi.tags;
    const name = poi.name || poi.tags.name;
    const weight = Object.hasOwn(weights, place) ? weights[place] : 0;
    if (!name || !weight) continue;
    const distance = flatDistance({ lon, lat }, poi);
    if (distance / weight >= lowest) continue;
    lowest = distance / weight;
    best = { name, place, distance: Math.round(distance) };
  }
  return best;
}
