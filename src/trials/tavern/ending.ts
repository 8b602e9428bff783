import { rezeg } from '../../foundation/device/haptics';
import type { ActiveMission } from '../../game/missions/state';
import type { CardContext } from '../../places/card/screen';
import { endErrand } from '../../quests/errand';
import { gains, resultView } from '../../quests/result';
import { sfx } from '../../stages/sound/audio';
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
 * Holds back the result of a decided game until the card's run tells it. A page that goes away tells it too; should
 * even that fail, the saved game still knows that it is decided.
 */
export function oweResult({ run, pop }: CardContext, { foot, say }: Table<TableStage>, ending: Ending): void {
  const { kind, mission, won, note, forget } = ending;
  const report = () => {
    forget();
    return endErrand(kind, mission, won);
  };
  run.unlock();
  const lost = won ? undefined : report();
  run.owe(() => {
    const lines = lost ?? report();
    if (won) sfx('win');
    run.calm();
    say('');
    foot.replaceChildren(resultView({ pop }, won ? '★' : '✕', note, gains(lines)));
  });
  const tellUnseen = () => document.hidden && run.tell();
  document.addEventListener('visibilitychange', tellUnseen, { signal: run.signal });
}

/** The moment of the decision, before its result is told. */
export function celebrate({ run }: CardContext, won: boolean): void {
  if (!won) sfx('lose');
  rezeg(won ? 'gyozelem' : 'vereseg');
  run.after(won ? WON_MS : LOST_MS, () => run.tell());
}
