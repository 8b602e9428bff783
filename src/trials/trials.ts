import type { TrialKind } from '../foundation/config/config.quests';
import type { GameKind } from '../game/missions/kinds';
import { type MissionGame, missionGames, trials, type TrialScreen } from '../quests/catalogue';
import { lazyPart, type LazyPart } from '../windows/part';

/** The trials that win a place. */
const TRIALS: Record<TrialKind, LazyPart<TrialScreen>> = {
  quiz: lazyPart(async () => (await import('./quiz/quiz')).renderQuiz),
  riddle: lazyPart(async () => (await import('./riddle/riddlescreen')).renderRiddle),
  battle: lazyPart(async () => (await import('./battle/battle')).renderBattle),
};

/** The games of the missions on notice boards. */
const MISSION_GAMES: Record<GameKind, LazyPart<MissionGame>> = {
  chase: lazyPart(async () => (await import('./chase/chase')).chaseGame),
  target: lazyPart(async () => (await import('./target/target')).targetGame),
  dice: lazyPart(async () => (await import('./dice/dice')).diceGame),
  makao: lazyPart(async () => (await import('./makao/makaoscreen')).makaoGame),
};

export function wireTrials(): void {
  for (const kind of Object.keys(TRIALS) as TrialKind[]) trials.set(kind, TRIALS[kind]);
  for (const kind of Object.keys(MISSION_GAMES) as GameKind[]) missionGames.set(kind, MISSION_GAMES[kind]);
}
