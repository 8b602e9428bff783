import { nodeSource } from '../../server/maps/source-node';
import type { PlaceReport } from '../../src/foundation/client/wire';
import { MapFile } from '../../src/map/file/mapsforge';
import { lat2tileY, lon2tileX } from '../../src/map/file/tilemath';
import { buildPoiTile } from '../../src/map/tiles/tilebuild';
import { initPoiTypes, poiIndex } from '../../src/places/list/placetypes';
import { survey } from '../../src/places/list/survey';
import { STRONGHOLDS } from './countries/hungary';

const ZOOM = 13;

/** The places within a few kilometres of a map's start, with the keys by which every device knows them. */
export function placesOf(file: string): PlaceReport[] {
  initPoiTypes();
  const source = nodeSource(file);
  const map = new MapFile(source);
  const { lat, lon } = map.info.startPosition;
  const wanted = new Set(poiIndex.keys());
  const around = [-1, 0, 1];
  const tiles = around.flatMap((east) =>
    around.map((south) => {
      const [x, y] = [lon2tileX(lon, ZOOM) + east, lat2tileY(lat, ZOOM) + south];
      return { key: `${x}/${y}`, features: [], poiFeatures: buildPoiTile(map, ZOOM, x, y, 17, wanted) };
    }),
  );
  source.close();
  return survey(tiles).map(({ key, place: { type, name, lon, lat } }) => ({ key, type, name, lon, lat }));
}

/** The places that a rival holds from the beginning; none in a real country's map. */
export const strongholds = (file: string): PlaceReport[] =>
  placesOf(file).filter(({ name }) => STRONGHOLDS.includes(name));
