import type { ActiveMission } from '../../game/missions/state';
import { endMissionGame } from '../../quests/missionend';
import type { Table } from './table';
import type { TableStage } from './tablestage';

const WON_MS = 2000;

export interface Ending {
  kind: 'dice' | 'makao';
  mission: ActiveMission;
  won: boolean;
  /** How the game ended, in one sentence. */
  note: string;
  /** Deletes the saved game. */
  forget: () => void;
}

/** Records a loss at once, but a win only with its result: if the page closes before, the saved game is still won. */
export function decideGame(table: Table<TableStage>, ending: Ending): void {
  const { kind, mission, won, note, forget } = ending;
  const report = () => {
    forget();
    return endMissionGame(kind, mission, won);
  };
  const lost = won ? undefined : report();
  table.decide(won ? 'win' : 'lose', () => [note, ...(lost ?? report())]);
}

/** Announces how the game ended, before the result shows. */
export function showEnding(table: Table<TableStage>, won: boolean, words: string): void {
  table.announceEnd(words, won ? { resultMs: WON_MS, soundMs: WON_MS } : {});
  if (won) table.stage?.gyoz();
}
