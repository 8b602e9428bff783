import { CONFIG } from '../../foundation/config/config';
import { button, element, fill } from '../../foundation/page/element';
import { inheritFocus } from '../../foundation/page/focus';
import { t } from '../../foundation/text/strings';
import type { CardContext } from '../../places/card/screen';
import { type Frame, type Game, openGame } from '../../quests/frame/frame';
import type { SmallStageOptions } from '../../stages/small/smallstage';
import type { TableStage } from './tablestage';
import './table.css';

const INTRO_MS = 900;
const SHOUT_MS = 900;
const WALL = 'icons/stage/kocsmafal.webp';

/** What a game puts on the table. */
interface Setting extends Pick<Game, 'texts'> {
  score: HTMLElement;
  /** Shown beside or under the table: the player's cards, or the dice of both sides. */
  board: HTMLElement;
}

/** The page of a game at a tavern table. */
export interface Table<Stage extends TableStage> extends Frame {
  /** Missing before `sitDown`, where the device can't draw it, and after it has lost the graphics context. */
  readonly stage: Stage | undefined;
  /** Builds the stage, and waits until the player is ready. */
  sitDown: () => Promise<void>;
  /** Says what happens now, unless there is still something to read. */
  logIfEmpty: (text: string) => void;
  /** Shows big words over the table for a moment. */
  shout: (text: string) => void;
  wait: (ms: number) => Promise<void>;
  /** Like `wait`, but the player can skip the rest of the time. */
  waitOrSkip: (ms: number) => Promise<void>;
  /** Shows what the player may do, and returns the first choice. */
  choose: <Choice>(offer: (pick: (choice: Choice) => void) => HTMLElement[]) => Promise<Choice>;
}

/** Opens the page. A promise that is pending when the player leaves it never resolves: no game goes on by itself. */
export function layTable<Stage extends TableStage>(
  host: HTMLElement,
  card: CardContext,
  { score, board, texts }: Setting,
  build: (box: HTMLElement, options: SmallStageOptions) => Stage,
): Table<Stage> {
  const { run } = card;
  const pad = element('div', { class: 'buttons table-pad' });
  const game = openGame(host, card, {
    bar: score,
    texts,
    controls: [board, pad],
    music: 'bar',
    begin: () => seated?.(),
  });
  const { box, log } = game;
  let stage: Stage | undefined;
  let seated: (() => void) | undefined;
  let said = '';
  score.classList.add('apart', 'table-score');
  box.classList.add('table-stage');
  // Shown where there is no stage.
  box.style.backgroundImage = `url(${WALL})`;

  const table: Table<Stage> = {
    ...game,
    get stage() {
      return stage;
    },
    async sitDown() {
      const { sparks, embers } = CONFIG.enemies;
      stage = run.stage(() => build(box, { sparks, embers }));
      if (stage) stage.onLost = () => (stage = undefined);
      stage?.glow(true);
      await new Promise<void>((resolve) => (seated = resolve));
      log('');
      stage?.glow(false);
      stage?.orbit(INTRO_MS);
    },
    log(text) {
      said = text;
      log(text);
    },
    logIfEmpty(text) {
      if (said === '') table.log(text);
    },
    shout: (text) => game.say(text, SHOUT_MS),
    wait: (ms) => new Promise((resolve) => void run.after(ms, resolve)),
    waitOrSkip: (ms) =>
      table.choose((pick) => {
        run.after(ms, pick);
        return [button(t('quest.next'), pick)];
      }),
    choose: (offer) =>
      new Promise((resolve) => {
        let isOpen = true;
        const buttons = offer((choice) => {
          if (!isOpen) return;
          isOpen = false;
          pad.replaceChildren();
          table.log('');
          resolve(choice);
        });
        fill(pad, ...buttons);
        // Keeps the height that the longest words have needed, or the table would change its size at each turn.
        pad.style.minHeight = `${pad.offsetHeight}px`;
        inheritFocus(buttons[0]);
      }),
  };
  return table;
}
