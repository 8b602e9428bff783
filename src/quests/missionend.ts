import { announce } from '../foundation/events';
import { t } from '../foundation/text/strings';
import type { GameKind } from '../game/missions/kinds';
import { active, rewardedLeft, rewardText } from '../game/missions/mission';
import { retryMin } from '../game/missions/settings';
import type { ActiveMission } from '../game/missions/state';

const FAILED = {
  chase: 'chase.failedNote',
  target: 'target.failedNote',
  dice: 'dice.failedNote',
  makao: 'mk.failedNote',
} as const;

/** Announces how a mission's game ended. Returns a line on gain or cost, or none if the mission is no longer active. */
export function endMissionGame(kind: GameKind, { id }: ActiveMission, won: boolean): string[] {
  const mission = active();
  // Another device may have taken another mission meanwhile.
  const isActive = mission?.id === id;
  const paid = won ? rewardText(mission, rewardedLeft() === 0) : t(FAILED[kind], { n: retryMin(kind) });
  if (won || isActive) announce('kestrine:misszio', { esemeny: won ? kind : `${kind}Fail` });
  return isActive ? [paid] : [];
}
