import { rezeg } from '../../foundation/device/haptics';
import { button, element, fill } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import type { CardContext } from '../../places/card/screen';
import { gains, resultView } from '../../quests/result';
import type { Szinpad2D } from '../../stages/flat/szinpad2d';
import { sfx } from '../../stages/sound/audio';
import { type Arena, arena } from '../../trials/battle/arena';
import '../../trials/battle/battle.css';
import './play.css';

/** The clock of a run without a stage. */
const TICK_MS = 30;
/** The tap that ended the run mustn't skip how it ended. */
const PAUSE_MS = 350;

/** How the end of a run sounds, and how it feels. */
const FEELS = { win: 'gyozelem', find: 'jutalom', lose: 'vereseg' } as const;

/** What one activity puts into the frame that all share. */
export interface Plan<Stage extends Szinpad2D> {
  /** How the run stands, over the stage. */
  hud: HTMLElement;
  texts: { intro: string; howTo: string; start: string };
  /** What the player plays with. */
  controls: HTMLElement[];
  keys: Readonly<Record<string, () => void>>;
  /** Nothing is at stake: the player may leave at any moment. */
  free?: boolean;
  build: (box: HTMLElement) => Stage;
  /** The player begins: from here on it counts. */
  begin: () => void;
  /** Lets seconds pass in the run. */
  step: (dt: number) => void;
}

export interface Play<Stage extends Szinpad2D> extends Arena {
  /** Missing where the device can't draw it. */
  stage: Stage | undefined;
  readonly playing: boolean;
  log: (text: string) => void;
  /**
   * The run is decided: its clock and its keys rest. `outcome` books that once, when the card shows it or is left, and
   * gives it in words, the headline first.
   */
  stop: (outcome: () => readonly string[]) => void;
  /** Calls out how it ended, and leads to the outcome. `soundMs`: what sounds already is heard out for so long. */
  end: (won: boolean, caption: string, sound?: keyof typeof FEELS, soundMs?: number) => void;
}

/** A run of a daily activity: it waits for the player, has the whole display, and ends in the card. */
export function play<Stage extends Szinpad2D>(host: HTMLElement, card: CardContext, plan: Plan<Stage>): Play<Stage> {
  const { run } = card;
  const { texts } = plan;
  const scene = arena(run);
  const stage = run.stage(() => plan.build(scene.box));
  const keys = new AbortController();
  let playing = false;
  let told: readonly string[] = [];

  const intro = element('p', { class: 'battle-intro' }, texts.intro);
  const words = element('p', { attributes: { role: 'status' } }, texts.howTo);
  const ready = element('div', { class: 'buttons' }, button(texts.start, begin, { class: 'main-button' }));
  const pad = element('div', { class: 'play-pad' }, ready);
  const foot = element('div', { class: 'battle-foot' }, intro, words, pad);
  const frame = element('div', { class: 'battle play' }, plan.hud, scene.box, foot);
  host.append(frame);

  function begin(): void {
    intro.remove();
    fill(pad, ...plan.controls);
    run.fight('none');
    if (!plan.free) run.lock('trial');
    playing = true;
    plan.begin();
    window.addEventListener('keydown', onKey, { capture: true, signal: AbortSignal.any([run.signal, keys.signal]) });
    if (stage) stage.onFrame = step;
    else {
      let last = performance.now();
      run.every(TICK_MS, () => {
        const now = performance.now();
        step((now - last) / 1000);
        last = now;
      });
    }
  }

  function step(dt: number): void {
    if (playing) plan.step(dt);
  }

  function onKey(event: KeyboardEvent): void {
    const press = plan.keys[event.key];
    // Who has gone to a plain button, such as the way out, presses that one.
    if (!press || (event.target as Element).closest?.('.buttons')) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (!event.repeat) press();
  }

  const made: Play<Stage> = {
    ...scene,
    stage,
    get playing() {
      return playing;
    },
    log: (text) => void (words.textContent = text),
    stop(outcome) {
      playing = false;
      keys.abort();
      run.owe(() => (told = outcome()));
      // A page that is put away may never come back.
      const tellUnseen = () => document.hidden && run.tell();
      document.addEventListener('visibilitychange', tellUnseen, { signal: run.signal });
    },
    end(won, caption, sound = won ? 'win' : 'lose', soundMs = 0) {
      run.unlock();
      run.after(soundMs, () => sfx(sound));
      rezeg(FEELS[sound]);
      scene.say(caption);
      made.log('');
      const next = button(t('quest.next'), tell, { class: 'main-button', attributes: { disabled: true } });
      fill(pad, element('div', { class: 'buttons' }, next));
      run.after(PAUSE_MS, () => {
        next.disabled = false;
        next.focus();
      });

      function tell(): void {
        run.tell();
        run.calm();
        scene.say('');
        plan.hud.remove();
        const [head = '', ...lines] = told;
        foot.replaceWith(resultView(card, won ? '★' : '✕', head, gains(lines)));
      }
    },
  };
  return made;
}
