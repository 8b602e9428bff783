import type { OwnedPlace } from '../../game/chronicle/queries';
import { metersFrom } from '../grid';
import { spotsOf, type Spot, type Surveyed } from '../list/survey';

/** A tile's column and row. */
export type TileAt = readonly [x: number, y: number];

/** Reads a tile at a detail: null where no map reaches, undefined when it can't be read. */
export type ReadTile = (at: TileAt, detail: number) => Promise<Surveyed | null | undefined>;

/** Metres by which a new edition may draw a place elsewhere. */
const MOVED = 30;

/** The tile itself first. */
const AROUND: TileAt[] = [0, -1, 1].flatMap((east) => [0, -1, 1].map((south): TileAt => [east, south]));

/** With the neighbours, where an area's middle may lie; undefined when any of the tiles can't be judged. */
async function spotsAround([x, y]: TileAt, detail: number, read: ReadTile): Promise<Spot[] | undefined> {
  const tiles: Surveyed[] = [];
  for (const [east, south] of AROUND) {
    const tile = await read([x + east, y + south], detail);
    if (tile) tiles.push(tile);
    else if (tile === undefined || tiles.length === 0) return undefined;
  }
  return spotsOf(tiles);
}

export interface Search {
  /** The places that the map shows at no detail. */
  missing: OwnedPlace[];
  /** All that it shows around them. */
  spots: Spot[];
}

/** Looks for places of one tile on the map; undefined when that can't be told now. */
export async function search(
  places: readonly OwnedPlace[],
  tile: TileAt,
  details: readonly number[],
  read: ReadTile,
): Promise<Search | undefined> {
  const found: Search = { missing: [...places], spots: [] };
  for (const detail of details) {
    if (found.missing.length === 0) break;
    const spots = await spotsAround(tile, detail, read);
    if (!spots) return undefined;
    const keys = new Set(spots.map(({ key }) => key));
    found.missing = found.missing.filter(({ key }) => !keys.has(key));
    found.spots.push(...spots);
  }
  return found;
}

/** Where the map may have the missing place now: close by, of the same type and name. */
export const movedTo = ({ key, lon, lat }: OwnedPlace, spots: readonly Spot[]): Spot[] =>
  spots.filter(({ place }) => {
    const isSame = place.name !== '' && key.startsWith(`${place.name}|${place.type}|`);
    return isSame && lon !== null && lat !== null && metersFrom({ lon, lat }, place) <= MOVED;
  });
