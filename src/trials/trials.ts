import type { TrialKind } from '../foundation/config/config.quests';
import type { GameKind } from '../game/missions/kinds';
import { type BoardGame, boardGames, trials, type TrialScreen } from '../quests/catalogue';
import { part, type Part } from '../windows/part';

/** What wins a place. */
const TRIALS: Record<TrialKind, Part<TrialScreen>> = {
  quiz: part(async () => (await import('./quiz/quiz')).renderQuiz),
  riddle: part(async () => (await import('./riddle/riddlescreen')).renderRiddle),
  battle: part(async () => (await import('./battle/battle')).renderBattle),
};

/** What notice boards send the player to. */
const BOARD_GAMES: Record<GameKind, Part<BoardGame>> = {
  chase: part(async () => (await import('./chase/chase')).chaseGame),
  target: part(async () => (await import('./target/target')).targetGame),
  dice: part(async () => (await import('./dice/dice')).diceGame),
  makao: part(async () => (await import('./makao/makaoscreen')).makaoGame),
};

export function wireTrials(): void {
  for (const kind of Object.keys(TRIALS) as TrialKind[]) trials.set(kind, TRIALS[kind]);
  for (const kind of Object.keys(BOARD_GAMES) as GameKind[]) boardGames.set(kind, BOARD_GAMES[kind]);
}
