import { CONFIG } from '../../foundation/config/config';
import { button, element, fill } from '../../foundation/page/element';
import { inheritFocus } from '../../foundation/page/focus';
import { t } from '../../foundation/text/strings';
import type { ScreenRun } from '../../places/card/run';
import type { SmallStageOptions } from '../../stages/small/smallstage';
import { type Arena, arena } from '../battle/arena';
import type { TableStage } from './tablestage';
import '../battle/battle.css';
import './table.css';

const INTRO_MS = 900;
const SHOUT_MS = 900;
const WALL = 'icons/stage/kocsmafal.webp';

interface Welcome {
  intro: string;
  howTo: string;
  start: string;
}

/** The screen of a game at a tavern table: score, stage, what was said last, and what the player may do. */
export interface Table<Stage extends TableStage> extends Arena {
  node: HTMLElement;
  /** All that is below the stage. */
  foot: HTMLElement;
  /** Missing where the device can't draw it, and once it lost the means to. */
  readonly stage: Stage | undefined;
  /** Waits until the player is ready. From then on the table has the whole display. */
  sitDown: (welcome: Welcome) => Promise<void>;
  /** One sentence on what happens now. */
  log: (text: string) => void;
  /** The same, unless there is still something to read. */
  murmur: (text: string) => void;
  /** The big words over the table, for a moment. */
  shout: (text: string) => void;
  wait: (ms: number) => Promise<void>;
  /** Waits as well, unless the player has seen enough. */
  watch: (ms: number) => Promise<void>;
  /** Shows what the player may do, and gives what was picked first. */
  choose: <Choice>(offer: (pick: (choice: Choice) => void) => HTMLElement[]) => Promise<Choice>;
}

/** Lays the table. What waits when the screen is left waits for ever: no game goes on without its player. */
export function layTable<Stage extends TableStage>(
  run: ScreenRun,
  parts: { score: HTMLElement; board: HTMLElement },
  build: (box: HTMLElement, options: SmallStageOptions) => Stage,
): Table<Stage> {
  const scene = arena(run);
  // What is seen where there is no stage.
  scene.box.style.backgroundImage = `url(${WALL})`;
  const words = element('p', { class: 'table-log', attributes: { role: 'status' } });
  const pad = element('div', { class: 'buttons table-pad' });
  const foot = element('div', { class: 'battle-foot table-foot' }, words, pad);
  const node = element('div', { class: 'battle table-game' }, parts.score, scene.box, foot);
  let stage: Stage | undefined;
  let quiet: (() => void) | undefined;

  const table: Table<Stage> = {
    ...scene,
    node,
    foot,
    get stage() {
      return stage;
    },
    async sitDown({ intro, howTo, start }) {
      const { sparks, embers } = CONFIG.enemies;
      stage = run.stage(() => build(scene.box, { sparks, embers }));
      if (stage) stage.onLost = () => (stage = undefined);
      stage?.glow(true);
      const welcome = element('p', { class: 'table-intro' }, intro);
      words.before(welcome);
      table.log(howTo);
      await table.choose<void>((pick) => [button(start, pick, { class: 'main-button' })]);
      welcome.replaceWith(parts.board);
      run.play('bar');
      run.lock('trial');
      stage?.glow(false);
      stage?.orbit(INTRO_MS);
    },
    log: (text) => void (words.textContent = text),
    murmur: (text) => void (words.textContent ||= text),
    say(text) {
      quiet?.();
      scene.say(text);
    },
    shout(text) {
      table.say(text);
      quiet = run.after(SHOUT_MS, () => scene.say(''));
    },
    wait: (ms) => new Promise((resolve) => void run.after(ms, resolve)),
    watch: (ms) =>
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
        inheritFocus(buttons[0]);
      }),
  };
  return table;
}
