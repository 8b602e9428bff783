import { button } from '../../foundation/page/element';
import { shieldFromDoubleTap } from '../../foundation/page/haste';
import { t } from '../../foundation/text/strings';
import type { CardContext } from '../../places/card/screen';
import { type Frame, type Game, openGame } from '../../quests/frame/frame';
import type { Szinpad2D } from '../../stages/flat/szinpad2d';

/** How often the game advances where no stage draws frames. */
const TICK_MS = 30;
/**
 * How long taps are ignored after the start and after the end: the second one of a double tap on "Start" mustn't be the
 * first move, and the one that ended the run mustn't skip the outcome.
 */
export const PAUSE_MS = 350;

/** The parts that an activity adds to the page that all games share. */
export interface ActivityPlan<Stage extends Szinpad2D> extends Omit<Game, 'music'> {
  build: (box: HTMLElement) => Stage;
  /** Advances the game by `dt` seconds. */
  step: (dt: number) => void;
}

export interface ActivityFrame<Stage extends Szinpad2D> extends Frame {
  /** Missing where the device can't draw it. */
  stage: Stage | undefined;
}

/** Opens a run of a daily activity. The frames of its painted stage drive it, or a timer where there is no stage. */
export function openActivity<Stage extends Szinpad2D>(
  host: HTMLElement,
  card: CardContext,
  plan: ActivityPlan<Stage>,
): ActivityFrame<Stage> {
  const { run } = card;
  const { build, step, ...game } = plan;
  const frame = openGame(host, card, { ...game, music: 'none', begin });
  const stage = run.stage(() => build(frame.box));
  // Where nothing is at stake, the first move may come at once.
  let takesMoves = plan.mayLeave ?? false;

  function begin(): void {
    run.after(PAUSE_MS, () => (takesMoves = true));
    plan.begin();
    if (stage) stage.onFrame = pass;
    else {
      let last = performance.now();
      run.every(TICK_MS, () => {
        const now = performance.now();
        pass((now - last) / 1000);
        last = now;
      });
    }
  }

  function pass(dt: number): void {
    if (frame.playing()) step(dt);
  }

  /** Announces the outcome, which stays until the player presses "Continue". */
  const announceEnd: Frame['announceEnd'] = (words, moment) => {
    frame.announceEnd(words, { ...moment, resultMs: Infinity });
    const next = button(t('quest.next'), frame.showResult, { class: 'main-button', attributes: { disabled: true } });
    frame.offer(next);
    shieldFromDoubleTap(next);
    run.after(PAUSE_MS, () => {
      next.disabled = false;
      next.focus();
    });
  };

  return { ...frame, playing: () => takesMoves && frame.playing(), stage, announceEnd };
}
