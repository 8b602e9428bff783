import { viewer } from '../../view/live';
import { poiItems } from '../list/list';
import { seenBoards, type SeenBoard } from '../made/boards';
import { metersAway } from '../near';
import type { BoardPlace, PlaceItem } from '../types';

const isBoard = (place: PlaceItem): place is BoardPlace => place.type === 'board';

/** Converts boards to places of the running map. A board that is already in the map's list is taken from there. */
function placed(boards: readonly SeenBoard[]): BoardPlace[] {
  const proj = viewer()?.proj;
  if (!proj) return [];
  const loaded = new Map(
    poiItems()
      .filter(isBoard)
      .map((board) => [board.key, board]),
  );
  return boards.map(({ key, name, cat, lon, lat }) => {
    const made = { type: 'board', key, name, cat, lon, lat, x: proj.x(lon), z: proj.z(lat) } as const;
    return loaded.get(key) ?? { ...made, owned: null, near: false };
  });
}

/** The notice board nearest to the player, of those on the map now and those met before. */
export const legkozelebbiTabla = (): BoardPlace | undefined =>
  placed([...poiItems().filter(isBoard), ...seenBoards()]).toSorted((a, b) => metersAway(a) - metersAway(b))[0];

/** The board that a mission came from, even when its part of the map isn't loaded. */
export const tablaElem = (board: SeenBoard): BoardPlace | undefined => placed([board])[0];
