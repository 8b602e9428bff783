import type { PlaceReport } from '../../src/foundation/client/wire';
import { poiKey } from '../../src/game/chronicle/key';
import { MapFile } from '../../src/map/file/mapsforge';
import { STRONGHOLDS } from './countries/hungary';
import { nodeSource } from './source-node';

/** The places of the invented town that a rival holds from the beginning; none in a real country's map. */
export function strongholds(file: string): PlaceReport[] {
  const source = nodeSource(file);
  const map = new MapFile(source);
  const { lat, lon } = map.info.startPosition;
  const town = { minLat: lat - 0.01, maxLat: lat + 0.01, minLon: lon - 0.01, maxLon: lon + 0.01 };
  const { pois } = map.collect(town, 17, 1000, true);
  source.close();
  return Object.entries(STRONGHOLDS).flatMap(([name, type]) => {
    const found = pois.find((poi) => poi.name === name);
    if (!found) return [];
    const place = { type, name, lon: found.lon, lat: found.lat };
    return [{ key: poiKey(place), ...place }];
  });
}
