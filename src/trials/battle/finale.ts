import { CONFIG } from '../../foundation/config/config';
import { wantsLessMotion } from '../../foundation/device/effects';
import type { ScreenRun } from '../../places/card/run';
import type { Frame } from '../../quests/frame/frame';
import type { BattleStage } from '../../stages/battle/battlestage';
import { sfx } from '../../stages/sound/audio';

/** How long an enemy without a death animation stands after the last blow. */
const FROZEN_MS = 400;
/** The shortest time between the enemy's last embers and the result. */
const LEAST_PAUSE_MS = 300;
const CHECK_MS = 500;
const STILL_MS = 1500;

/** Runs a step when the stage has stopped drawing, or when there is none that works. A slow stage still draws. */
export function whenStalled(run: ScreenRun, stage: BattleStage | undefined, step: () => void): void {
  let last: number | undefined;
  let stillMs = 0;
  const stop = run.every(CHECK_MS, () => {
    const count = stage?.lost ? undefined : stage?.kockak;
    stillMs = count === undefined || count === last ? stillMs + CHECK_MS : 0;
    last = count;
    if (stillMs < STILL_MS) return;
    stop();
    step();
  });
}

/** Shows the last blow in slow motion, the fall and the embers, then the result. */
export function finale(run: ScreenRun, { say, showResult }: Frame, stage: BattleStage | undefined): void {
  const { hitFx, deathPauseMs } = CONFIG.enemies;
  const { slowMs, slowScale, slowZoom, emberMs } = hitFx;
  const showResultIn = (ms: number) => void run.after(ms, showResult);

  const crumble = () => {
    const crumbles =
      hitFx.enabled && stage?.porlad(emberMs, () => showResultIn(Math.max(LEAST_PAUSE_MS, deathPauseMs - emberMs)));
    if (!crumbles) {
      showResultIn(deathPauseMs);
      return;
    }
    sfx('porlad');
    say('');
  };

  whenStalled(run, stage, showResult);
  const lagMs = (hitFx.enabled && stage?.lassit(slowMs, slowScale, wantsLessMotion() ? 0 : slowZoom)) || 0;
  if (!stage?.die(crumble)) run.after(lagMs + FROZEN_MS, crumble);
}
