import { type GameKind, isFixed, type MissionKind } from '../../game/missions/kinds';
import { active } from '../../game/missions/mission';
import type { ActiveMission } from '../../game/missions/state';
import { showPoiPopup } from '../../places/card/card';
import type { CardContext } from '../../places/card/screen';
import { tablaFajta } from '../../places/made/boards';
import { showOnMap } from '../../places/pins/spot';
import type { BoardPlace } from '../../places/types';
import { missionGames } from '../../quests/catalogue';
import { turaHirdetmenyrol } from '../tours/tours';

/** Whether the game has what a mission of this kind needs. */
export const canPlay = (kind: MissionKind): boolean => !isFixed(kind) || kind === 'tour' || missionGames.has(kind);

/** Starts the taken mission: its game on this card of a board, or the way to the tour's start, which needs no card. */
export function fixIndit(card?: CardContext): void {
  const mission = active();
  if (!mission || !isFixed(mission.kind)) return;
  if (mission.kind === 'tour') void turaHirdetmenyrol();
  else if (card) begin(mission, mission.kind, card);
}

const begin = (mission: ActiveMission, kind: GameKind, { item, push, run }: CardContext): void =>
  missionGames.get(kind)?.open((game) => push(game(mission, tablaFajta((item as BoardPlace).cat)), true), run.signal);

/** Turns the view to a board and opens its card, from any distance. */
export function tablaMegnyit(board: BoardPlace): CardContext | undefined {
  showOnMap(board.lon, board.lat);
  return showPoiPopup(board);
}
