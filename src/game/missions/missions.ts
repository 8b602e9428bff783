/** Notice boards with their daily missions, and walking tours. Days are the player's own, by the local date. */
export { boardPoints, meters } from './boards';
export type { BoardPoint, BoardTests, TownHall } from './boards';
export { KINDS } from './kinds';
export type { BoardSurroundings, MissionKind } from './kinds';
export {
  accept,
  active,
  chaseRetryMin,
  cooldownLeft,
  drop,
  fail,
  jel,
  retryMin,
  rewardedLeft,
  rewardText,
  text,
} from './mission';
export type { MissionCompletion } from './mission';
export { offers } from './offers';
export type { MissionOffer } from './offers';
export { cfg, chaseModels, enabled, targetPoints, tourCfg, tourOnBoard } from './settings';
export type { MissionEvent, SignalDetail } from './signals';
export type { AcceptResult, ActiveMission, MissionBoard, MissionsState, TourState } from './state';
export { adopt, clear, onChange, snapshot, state, today } from './store';
export {
  tour,
  tourAccept,
  tourCoins,
  tourCooldownLeft,
  tourDrop,
  tourMinutes,
  tourPaidLeft,
  tourRestLeft,
  tourStep,
  tourWalked,
  tourXp,
} from './tours';
export type { ReachedCheckpoint, TourDone, TourStepResult } from './tourwalk';
