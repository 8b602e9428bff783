import type { GeoPoint } from '../../map/earth/geo';
import { surveyedPlaces, type SurveyedPlace, type SurveyTile } from '../list/survey';

/** A place that somebody holds or besieges. */
export interface LocatedPlace extends GeoPoint {
  key: string;
}

/** A tile's column and row. */
export type TileAt = readonly [x: number, y: number];

/** Reads a tile at a detail: null where no map reaches, undefined when it can't be read. */
export type ReadTile = (at: TileAt, detail: number) => Promise<SurveyTile | null | undefined>;

/** The offsets of a tile and its eight neighbours, beginning with the tile itself. */
const AROUND: TileAt[] = [0, -1, 1].flatMap((east) => [0, -1, 1].map((south): TileAt => [east, south]));

/** The places on a tile and its neighbours, where an area's middle may lie; undefined when a tile can't be judged. */
async function placesAround([x, y]: TileAt, detail: number, read: ReadTile): Promise<SurveyedPlace[] | undefined> {
  const tiles: SurveyTile[] = [];
  for (const [east, south] of AROUND) {
    const tile = await read([x + east, y + south], detail);
    if (tile) tiles.push(tile);
    else if (tile === undefined || tiles.length === 0) return undefined;
  }
  return surveyedPlaces(tiles);
}

export interface Search {
  /** The places that the map shows at no detail. */
  missing: LocatedPlace[];
  /** All places that the map shows around them, by key. */
  spots: ReadonlyMap<string, SurveyedPlace>;
}

/** Looks for places of one tile on the map; undefined when a tile around them can't be judged now. */
export async function search(
  places: readonly LocatedPlace[],
  tile: TileAt,
  details: readonly number[],
  read: ReadTile,
): Promise<Search | undefined> {
  let missing = [...places];
  const spots = new Map<string, SurveyedPlace>();
  for (const detail of details) {
    if (missing.length === 0) break;
    const shown = await placesAround(tile, detail, read);
    if (!shown) return undefined;
    for (const spot of shown) spots.set(spot.key, spot);
    missing = missing.filter(({ key }) => !spots.has(key));
  }
  return { missing, spots };
}
