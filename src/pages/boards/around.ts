import { total } from '../../game/bag/inventory';
import { knowsType } from '../../game/chronicle/queries';
import type { BoardSurroundings } from '../../game/missions/kinds';
import { cfg } from '../../game/missions/settings';
import { ownedPlaces } from '../../game/player/player';
import type { WorldPoint } from '../../map/earth/geo';
import { poiItems, sajatHely } from '../../places/list/list';
import { distanceSq } from '../../view/camera/view';

/** What there is to do around a board, and what the player brings along. */
export function tablaKornyek(board: WorldPoint): BoardSurroundings {
  const reach = cfg().nearbyMeters ** 2;
  const around = poiItems().filter((place) => distanceSq(place, board) <= reach);
  const ofMap = around.filter((place) => !sajatHely(place));
  const tipusok = [...new Set(ofMap.map(({ type }) => type))];
  const made = (type: string) => around.filter((place) => place.type === type).length;
  return {
    tipusok,
    ujfajta: tipusok.filter((type) => !knowsType(type)),
    szabad: ofMap.filter(({ owned }) => owned === null).length,
    idegen: ofMap.filter(({ owned }) => owned === 'other').length,
    gyujto: made('forage'),
    lada: made('treasure'),
    zsak: total(),
    birtok: ownedPlaces(),
  };
}
