import { rezeg } from '../../foundation/device/haptics';
import { t } from '../../foundation/text/strings';
import type { ScreenRun } from '../../places/card/run';
import { sfx } from '../../stages/sound/audio';
import type { GameScene } from './scene';

const SECOND_MS = 1000;
const GO_MS = 600;

/** Counts the seconds down over the stage, and lets the game begin. */
export function countIn(run: ScreenRun, scene: Pick<GameScene, 'say'>, seconds: number, go: () => void): void {
  if (seconds > 0) {
    scene.say(String(seconds));
    sfx('countdown');
    rezeg('visszaszamlalas');
    run.after(SECOND_MS, () => countIn(run, scene, seconds - 1, go));
    return;
  }
  sfx('go');
  rezeg('rajta');
  // The game has begun, so the word stands where it hides nothing.
  scene.say(t('battle.go'), GO_MS, 'aside');
  go();
}
