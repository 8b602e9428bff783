import { CONFIG } from '../../foundation/config/config';
import { element } from '../../foundation/page/element';
import { setBusy } from '../../foundation/page/loading';
import { t } from '../../foundation/text/strings';
import type { ScreenRun } from '../../places/card/run';
import type { BattleStage, StageOptions } from '../../stages/battle/battlestage';
import { loadModel } from '../../stages/models/models';
import type { LoadedModel } from '../../stages/models/types';
import type { EnemyRecord } from './enemy';

/** An enemy whose model may still be loading. Calls made meanwhile take effect once it has loaded. */
export interface EnemyMount<Stage extends BattleStage> {
  /** Missing until the model has loaded, and for good where it can't be loaded or drawn. */
  readonly stage: Stage | undefined;
  setEmbers: (on: boolean) => void;
  /** The fight begins. */
  fight: () => void;
  /** The enemy is beaten: a model that loads only now isn't shown before `showAsMemory`. */
  markBeaten: () => void;
  /** Shows the enemy again beside the result, as a memory. */
  showAsMemory: () => void;
}

type BuildStage<Stage> = (box: HTMLElement, model: LoadedModel, options: StageOptions) => Stage;

/** Puts the enemy into the box, or `standIn` while its model is missing or can't be drawn. */
export function mountEnemyModel<Stage extends BattleStage>(
  run: ScreenRun,
  box: HTMLElement,
  { id, model: path, height, clips }: EnemyRecord,
  category: string,
  build: BuildStage<Stage>,
  standIn = element('p', { class: 'no-model' }, t('quest.battleModel', { model: path })),
): EnemyMount<Stage> {
  const { pool, sparks, embers, attackMirror } = CONFIG.enemies;
  let stage: Stage | undefined;
  let glows = false;
  let phase: 'waits' | 'fights' | 'falls' | 'past' = 'waits';
  let arrived: LoadedModel | undefined;

  const showStandIn = () => {
    setBusy(box, false);
    box.prepend(standIn);
  };
  const show = (model: LoadedModel) => {
    standIn.remove();
    arrived = model;
    if (phase === 'falls') {
      setBusy(box, false);
      return;
    }
    const options = {
      clips,
      category,
      height,
      stageHeight: pool.stageHeight,
      sparks,
      embers,
      mirrorChance: attackMirror,
    };
    stage = run.stage(() => build(box, model, options));
    if (!stage) {
      showStandIn();
      return;
    }
    stage.onLost = showStandIn;
    stage.glow(glows);
    if (phase === 'past') stage.emlek();
    else if (phase === 'fights') stage.fightStart();
  };

  setBusy(box, true);
  const stopWaiting = run.after(CONFIG.models.waitMs, showStandIn);
  void loadModel(id)
    .catch((error: unknown) => console.warn('[kestrine]', error) as undefined)
    .then((model) => {
      stopWaiting();
      if (run.over) return;
      if (model) show(model);
      else showStandIn();
    });

  return {
    get stage() {
      return stage;
    },
    setEmbers(on) {
      glows = on;
      stage?.glow(on);
    },
    fight() {
      phase = 'fights';
      stage?.fightStart();
    },
    markBeaten: () => void (phase = 'falls'),
    showAsMemory() {
      phase = 'past';
      if (stage) stage.emlek();
      else if (arrived && !run.over) show(arrived);
    },
  };
}
