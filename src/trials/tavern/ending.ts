import type { ActiveMission } from '../../game/missions/state';
import { endMissionGame } from '../../quests/errand';
import type { Table } from './table';
import type { TableStage } from './tablestage';

const WON_MS = 2000;

export interface Ending {
  kind: 'dice' | 'makao';
  mission: ActiveMission;
  won: boolean;
  /** How it ended, in one sentence. */
  note: string;
  /** Deletes the saved game. */
  forget: () => void;
}

/** Books a loss now, and a win with its result: if the page ends before, the saved game still holds the decision. */
export function decideGame(table: Table<TableStage>, ending: Ending): void {
  const { kind, mission, won, note, forget } = ending;
  const report = () => {
    forget();
    return endMissionGame(kind, mission, won);
  };
  const lost = won ? undefined : report();
  table.decide(won ? 'win' : 'lose', () => [note, ...(lost ?? report())]);
}

/** Calls out how the game ended, before the result shows. */
export function showEnding(table: Table<TableStage>, won: boolean, words: string): void {
  table.announceEnd(words, won ? { resultMs: WON_MS, soundMs: WON_MS } : {});
  if (won) table.stage?.gyoz();
}
