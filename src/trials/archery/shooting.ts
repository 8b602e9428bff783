import { button, element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import type { CardContext } from '../../places/card/screen';
import { percMp } from '../../quests/clock';
import { gains, resultView } from '../../quests/result';
import { sfx } from '../../stages/sound/audio';
import type { Arena } from '../battle/arena';
import { countIn } from '../../quests/frame/countdown';
import { bow } from './bow';
import { crosshair } from './crosshair';
import { type Aim, circle, offCentre, type ScreenEllipse, startOrbit, type Swing, takeAim } from './orbit';
import '../battle/battle.css';
import './archery.css';

const TICK_MS = 200;
const URGENT_MS = 15_000;
const STREAK_MS = 320;
/** Seconds: after a pause the crosshair goes on from where it was. */
const LONGEST_FRAME = 0.05;

/** What one shooting game puts into the frame that both share. */
export interface Plan {
  scene: Arena;
  settings: { seconds: number; countdown: number; reloadMs: number };
  /** Beside the clock. */
  bar: HTMLElement;
  texts: { intro: string; howTo: string; start: string };
  swing: Swing;
  /** Whether the crosshair starts in the middle of the mark or far out. */
  begin: 'near' | 'far';
  /** What the crosshair circles; nothing while there is nothing to aim at. */
  mark: () => ScreenEllipse | undefined;
  /** The countdown begins. */
  prepare: (ms: number) => void;
  go: () => void;
  shoot: (aim: Readonly<Aim>) => void;
  timeUp: () => void;
}

export interface Shooting {
  /** The button that shoots. */
  button: HTMLElement;
  /** The game is decided: nobody shoots any more. */
  stop: () => void;
  /** Shows in the card how it ended. */
  tell: (won: boolean, head: string, lines: string[]) => void;
}

/** A game of arrows against the clock: a crosshair circles its mark, and a shot goes where it is at that moment. */
export function shooting(host: HTMLElement, card: CardContext, plan: Plan): Shooting {
  const { run } = card;
  const { scene, settings, swing, texts } = plan;
  const cross = crosshair();
  const orbit = startOrbit(swing, plan.begin, Math.random);
  const aim: Aim = { x: 0, y: 0, nx: 0, ny: 0 };
  let running = false;
  let isAiming = false;
  let nockedAt = 0;
  let last = 0;

  const { node: trigger, nock } = bow(shoot);
  const clock = element('strong', { class: 'arrow-clock', attributes: { role: 'timer', title: t('chase.timer') } });
  const showTime = (ms: number) => {
    clock.textContent = percMp(ms);
    clock.classList.toggle('urgent', ms <= URGENT_MS);
  };
  showTime(1000 * settings.seconds);

  const intro = element('p', { class: 'battle-intro' }, texts.intro);
  const howTo = element('p', {}, texts.howTo);
  const buttons = element('div', { class: 'buttons' }, button(texts.start, begin, { class: 'main-button' }));
  const foot = element('div', { class: 'battle-foot' }, intro, howTo, buttons);
  scene.box.append(cross.node);
  host.append(
    element('div', { class: 'battle' }, element('div', { class: 'battle-bars' }, clock, plan.bar), scene.box, foot),
  );

  function begin(): void {
    intro.remove();
    buttons.replaceWith(trigger);
    run.play('battle');
    run.lock('trial');
    plan.prepare(1000 * settings.countdown);
    countIn(run, scene, settings.countdown, go);
  }

  function go(): void {
    running = true;
    howTo.remove();
    trigger.disabled = false;
    trigger.focus();
    plan.go();
    const end = performance.now() + 1000 * settings.seconds;
    const stopClock = run.every(TICK_MS, () => {
      const left = end - performance.now();
      if (!running) {
        stopClock();
        return;
      }
      showTime(left);
      if (left <= 0) plan.timeUp();
    });
    last = performance.now();
    requestAnimationFrame(frame);
  }

  function frame(now: number): void {
    if (!running || run.over) return;
    requestAnimationFrame(frame);
    const dt = Math.min(LONGEST_FRAME, Math.max(0, (now - last) / 1000));
    last = now;
    circle(orbit, swing, dt, Math.random);
    const mark = plan.mark();
    isAiming = mark !== undefined;
    if (!mark) {
      cross.hide();
      return;
    }
    takeAim(aim, orbit, mark, swing.wide);
    cross.show(aim.x, aim.y, offCentre(aim) <= 1);
  }

  function shoot(): void {
    const now = performance.now();
    // Where no crosshair shows, nobody knows where the arrow would go.
    if (!running || !isAiming || now < nockedAt) return;
    nockedAt = now + settings.reloadMs;
    nock(settings.reloadMs);
    sfx('spark', 1);
    scene.show(streak(scene.box, aim), STREAK_MS);
    plan.shoot(aim);
  }

  return {
    button: trigger,
    stop() {
      running = false;
      trigger.disabled = true;
      cross.hide();
      run.unlock();
    },
    tell(won, head, lines) {
      if (run.over) return;
      run.calm();
      foot.remove();
      scene.say('');
      host.append(resultView(card, won ? '★' : '✕', head, gains(lines)));
    },
  };
}

/** The arrow's way, from under the picture to where it strikes. */
function streak({ clientWidth, clientHeight }: HTMLElement, { x, y }: Readonly<Aim>): HTMLElement {
  const [dx, dy] = [x - clientWidth / 2, y - clientHeight - 10];
  const line = element('i', { class: 'arrow-streak' });
  line.style.width = `${Math.hypot(dx, dy)}px`;
  line.style.rotate = `${Math.atan2(dy, dx)}rad`;
  return line;
}
