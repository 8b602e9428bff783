import { viewer } from '../../view/live';
import { poiItems } from '../list/list';
import { seenBoards } from '../made/boards';
import { metersAway } from '../near';
import type { BoardPlace, PlaceItem } from '../types';

const isBoard = (place: PlaceItem): place is BoardPlace => place.type === 'board';

/** The notice board nearest to the player, of those on the map now and those met before. */
export function legkozelebbiTabla(): BoardPlace | undefined {
  const proj = viewer()?.proj;
  if (!proj) return undefined;
  const loaded = poiItems().filter(isBoard);
  const keys = new Set(loaded.map(({ key }) => key));
  const remembered = seenBoards()
    .filter(({ key }) => !keys.has(key))
    .map((board): BoardPlace => {
      return { ...board, type: 'board', x: proj.x(board.lon), z: proj.z(board.lat), owned: null, near: false };
    });
  return [...loaded, ...remembered].toSorted((a, b) => metersAway(a) - metersAway(b))[0];
}
