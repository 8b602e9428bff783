import { CONFIG } from '../../foundation/config/config';
import { wantsLessMotion } from '../../foundation/device/effects';
import type { ScreenRun } from '../../places/card/run';
import type { Scene } from '../../quests/frame/scene';
import type { BattleStage } from '../../stages/battle/battlestage';
import { sfx } from '../../stages/sound/audio';

/** How long an enemy without a death of its own stands after the last blow. */
const FROZEN_MS = 400;
const LEAST_PAUSE_MS = 300;

/** The last blow in slow motion, the fall, the embers; then the result that the run owes is told. */
export function finale(run: ScreenRun, { say }: Scene, stage: BattleStage | undefined): void {
  const { hitFx, deathPauseMs } = CONFIG.enemies;
  const { slowMs, slowScale, slowZoom, emberMs } = hitFx;
  const tellIn = (ms: number) => void run.after(ms, () => run.tell());

  const crumble = () => {
    const crumbles =
      hitFx.enabled && stage?.porlad(emberMs, () => tellIn(Math.max(LEAST_PAUSE_MS, deathPauseMs - emberMs)));
    if (!crumbles) {
      tellIn(deathPauseMs);
      return;
    }
    sfx('porlad');
    say('');
  };

  run.tellWhenStill(() => (stage?.lost ? undefined : stage?.kockak));
  const lagMs = (hitFx.enabled && stage?.lassit(slowMs, slowScale, wantsLessMotion() ? 0 : slowZoom)) || 0;
  if (!stage?.die(crumble)) run.after(lagMs + FROZEN_MS, crumble);
}
