/*
 * Plays a mission in which arrows are shot at a round target until the points reach the goal, the
 * arrows are used up or time runs out. The shared shooting code runs the game and calls back here.
 * A shot is scored and counted at once, and its effects follow when the arrow lands; the outcome,
 * too, is settled at once and announced a little later. The drawn range is optional: where it is
 * missing or lost, a flat face takes its place, so calls to the stage have to allow for its
 * absence.
 */
import { CONFIG } from '../../foundation/config/config';
import { QS } from '../../foundation/config/switches';
import { wantsLessMotion } from '../../foundation/device/effects';
import { rezeg } from '../../foundation/device/haptics';
import { element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { targetPoints } from '../../game/missions/settings';
import type { ActiveMission } from '../../game/missions/state';
import { harder } from '../../game/player/player';
import type { ScreenRun } from '../../places/card/run';
import type { CardContext } from '../../places/card/screen';
import type { BoardKind } from '../../places/made/boards';
import { missionGame } from '../../quests/catalogue';
import { endMissionGame } from '../../quests/missionend';
import { sfx } from '../../stages/sound/audio';
import { flatMark } from '../archery/flat';
import type { Aim, ScreenEllipse } from '../archery/orbit';
import { openShooting } from '../archery/shooting';
import { strikeBar } from '../battle/blows';
import { paintFace } from './face';
import { NUM_OUT, score, type TargetHit } from './score';
import { pontSzamlalo } from './scorebar';
import { TargetStage } from './targetstage';
import './target.css';

/** For a developer: every target stands on this range. */
const FORCED_RANGE = QS.get('targetScene');
const FLIGHT_MS = 110;
const NAME_MS = 900;
/** From the last arrow to the words that announce the outcome, and to the result. */
const WORD_MS = { won: 380, arrows: 450, time: 0 };
/**
 * Counted from the decision, not from the words: after a win the words come at 380 ms and leave
 * 1820 ms until the result.
 */
const RESULT_MS = 2200;
const FACE_PIXELS = 1024;

/** The words that are shown over a fine hit. */
function talalatNev({ kind, sector }: TargetHit): string {
  if (kind === 'bullseye' || kind === 'bull') return t(`target.hit.${kind}`);
  return kind === 'triple' || kind === 'double' ? t(`target.hit.${kind}`, { n: sector ?? 0 }) : '';
}

/**
 * What the game needs of the target: the stage while it can draw, and the board's place on the
 * screen.
 */
interface TargetMount {
  readonly stage: TargetStage | undefined;
  board: () => ScreenEllipse | undefined;
}

/** Sets up the target, or its flat face where the device can't draw the range. */
function mountTarget(run: ScreenRun, box: HTMLElement): TargetMount {
  const { sparks, embers, target } = CONFIG.enemies;
  const face = element('canvas', { class: 'flat-face', attributes: { width: FACE_PIXELS, height: FACE_PIXELS } });
  // The canvas reaches to the edge of the number ring, so the double ring's radius is 1 / 1.3 of
  // it, about 0.77.
  const flat = flatMark(run, box, face, 1 / NUM_OUT);
  // Runs at once when there is no stage, or later when the stage is lost. Until then the canvas
  // isn't put into the box here.
  const showFace = () => {
    // This option keeps the canvas in main memory, where it survives the loss of the graphics context.
    const pen = face.getContext('2d', { willReadFrequently: true });
    if (pen) paintFace(pen, FACE_PIXELS, { rings: target.rings });
    box.prepend(face);
  };
  // A switch value of "2" becomes variant 2. Without the switch the key is left out altogether.
  const variant = FORCED_RANGE ? { variant: Number(FORCED_RANGE) } : {};
  const stage = run.stage(() => new TargetStage(box, { sparks, embers, ...variant }));
  if (stage) stage.onLost = showFace;
  else showFace();
  return {
    // A getter, because the stage can be lost in the middle of a game. Read it afresh for each use
    // instead of keeping it.
    get stage() {
      return stage?.lost ? undefined : stage;
    },
    // The flat face is asked first, and the stage only when that gives no ellipse.
    board: () => flat() ?? stage?.board(),
  };
}

function renderTarget(host: HTMLElement, card: CardContext, mission: ActiveMission, at: BoardKind): void {
  const { run } = card;
  const { target, hitFx } = CONFIG.enemies;
  // With `||`, a mission whose points are 0 also gets the computed goal.
  const goal = mission.points || targetPoints();
  const bar = pontSzamlalo(goal);
  let arrows = target.arrows;
  let total = 0;

  const { speed, pulse, inner, outer } = target.orbit;
  const game = openShooting(host, card, {
    settings: target,
    bar: bar.node,
    texts: {
      intro: t('target.intro', { at: t(`target.at.${at}`), n: goal, arrows }),
      howTo: t('target.howto'),
      start: t('target.start'),
    },
    swing: { speed: Math.max(0.6, harder('targetOrbit', speed)), pulse, inner, outer, wide: 1 },
    crosshairStart: 'far',
    // `range` is set only after `openShooting` returns, since it needs the game's box. These
    // callbacks must not run before that.
    mark: () => range.board(),
    onCountdown: (ms) => range.stage?.orbit(ms),
    begin() {
      range.stage?.szembol();
      range.stage?.glow(false);
    },
    shoot,
    timeUp: () => lose('time'),
  });
  const range = mountTarget(run, game.box);
  range.stage?.glow(true);
  const quiver = element('b');
  game.button.append(quiver);
  showQuiver();

  function showQuiver(): void {
    quiver.textContent = `×${arrows}`;
    game.button.ariaLabel = t('target.fireLabel', { n: arrows });
  }

  // The count and the bar change now, before the arrow lands, so that the next shot or the end of
  // the game already sees the new total.
  function shoot(aim: Readonly<Aim>): void {
    const hit = score(aim.nx, aim.ny, target.rings);
    // A copy, since `strike` runs 110 ms later and must use the place of this shot even if the aim
    // has moved on.
    const shot = { ...aim };
    arrows -= 1;
    total += hit.value;
    showQuiver();
    bar.set(total);
    run.after(FLIGHT_MS, () => strike(shot, hit));
    // The goal is checked first, so a last arrow that reaches it wins.
    if (total >= goal) win();
    else if (arrows === 0) lose('arrows');
  }

  // Shows what a shot did and changes no points. A miss leaves no arrow in the target; a hit on
  // the rim does, but scores nothing.
  function strike({ x, y, nx, ny }: Aim, hit: TargetHit): void {
    const { stage } = range;
    const name = talalatNev(hit);
    const rise = (text: string, look: string) => game.rise(text, look, `${x}px`, `${y}px`);
    if (hit.kind === 'miss') {
      sfx('miss');
      rise(t('chase.miss'), 'fair');
      return;
    }
    sfx('spark', 0);
    // `name` is empty for a single, so from here on it tells fine hits from plain ones.
    stage?.stick(nx, ny, name !== '');
    if (hit.kind === 'rim') {
      rise(t('target.rim'), 'fair');
      return;
    }
    rezeg(name ? 'kritikus' : 'talalat');
    rise(`+${hit.value}`, name ? 'critical' : '');
    strikeBar(bar);
    if (!name) return;
    sfx('crit');
    // The switch for hit effects holds back only the big words and the shaking; sound and points
    // have been given already.
    if (!hitFx.enabled) return;
    game.show(element('em', { class: 'acclaim field-name' }, name), NAME_MS);
    if (!wantsLessMotion()) stage?.shake(0.25, 160);
  }

  // The mission is ended before the wait, so the reward lines are ready when the game asks for
  // them.
  function win(): void {
    const reward = endMissionGame('target', mission, true);
    game.decide('win', () => [t('target.won', { n: total }), ...reward]);
    // 380 ms is longer than the flight of 110 ms, so the last arrow lands before the words appear.
    run.after(WORD_MS.won, () => {
      game.announceEnd(t('target.done'), { resultMs: RESULT_MS - WORD_MS.won });
      if (hitFx.enabled) range.stage?.win();
    });
  }

  function lose(why: 'arrows' | 'time'): void {
    const cost = endMissionGame('target', mission, false);
    game.decide('lose', () => [t('target.failed', { n: total, cel: goal }), ...cost]);
    // After the last arrow the words wait 450 ms, which lets it land first; when time runs out
    // they wait 0 ms. Either way the result is due 2200 ms after the decision.
    const wordMs = WORD_MS[why];
    const words = t(why === 'time' ? 'target.timeUp' : 'target.noArrows');
    run.after(wordMs, () => game.announceEnd(words, { resultMs: RESULT_MS - wordMs }));
  }
}

export const targetGame = missionGame('target.title', renderTarget);
