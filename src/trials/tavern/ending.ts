import type { ActiveMission } from '../../game/missions/state';
import type { CardContext } from '../../places/card/screen';
import { endErrand } from '../../quests/errand';
import type { Table } from './table';
import type { TableStage } from './tablestage';

const LOST_MS = 1800;
const WON_MS = 2000;

export interface Ending {
  kind: 'dice' | 'makao';
  mission: ActiveMission;
  won: boolean;
  /** How it ended, in one sentence. */
  note: string;
  /** Ends the saved game. */
  forget: () => void;
}

/**
 * Holds back the result of a decided game until the card's run tells it. Should even that fail, the saved game still
 * knows that it is decided.
 */
export function oweResult(table: Table<TableStage>, ending: Ending): void {
  const { kind, mission, won, note, forget } = ending;
  const report = () => {
    forget();
    return endErrand(kind, mission, won);
  };
  table.stop();
  const lost = won ? undefined : report();
  table.decide(() => table.result(won, [note, ...(lost ?? report())]));
}

/** The moment of the decision, before its result is told. */
export function celebrate({ run }: CardContext, table: Table<TableStage>, won: boolean, words: string): void {
  table.call(won ? 'win' : 'lose', words, won ? WON_MS : 0);
  if (won) table.stage?.gyoz();
  run.after(won ? WON_MS : LOST_MS, () => run.tell());
}
