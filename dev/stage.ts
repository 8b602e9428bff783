/**
 * An enemy on its stage, with a button for everything that it does in a fight:
 * /dev/stage.html?enemy=wolf&category=nature&variant=0
 */
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { MeshoptDecoder } from 'three/addons/libs/meshopt_decoder.module.js';
import { CONFIG } from '../src/foundation/config/config';
import type { EnemyId } from '../src/foundation/config/config.enemypool';
import { button } from '../src/foundation/page/element';
import { BattleStage } from '../src/stages/battle/battlestage';

const query = new URLSearchParams(location.search);
const id = (query.get('enemy') ?? 'wolf') as EnemyId;
const { pool, sparks, embers, hitFx } = CONFIG.enemies;
// Loaded from its file each time, not from the game's store: changes to a model show at once.
const model = await new GLTFLoader().setMeshoptDecoder(MeshoptDecoder).loadAsync(`${pool.modelDir}${id}.glb`);

const variant = query.get('variant');
const box = document.querySelector<HTMLElement>('#box') as HTMLElement;
const build = () =>
  new BattleStage(box, model, {
    category: query.get('category') ?? 'nature',
    ...(variant && { variant: Number(variant) }),
    height: pool.heights[id] ?? pool.height,
    stageHeight: pool.stageHeight,
    sparks,
    embers,
  });
let stage = build();

function hit(): void {
  stage.flash();
  stage.hitStop(hitFx.hitStopMs);
  stage.shake(0.3, 170);
  stage.attack();
}

function win(): void {
  stage.lassit(hitFx.slowMs, hitFx.slowScale, hitFx.slowZoom);
  stage.die(() => stage.porlad(hitFx.emberMs));
}

const actions = {
  prepare: () => stage.glow(true),
  orbit: () => stage.orbit(3000),
  hit,
  win,
  remember: () => stage.emlek(),
  loseContext: () => stage.renderer?.forceContextLoss(),
  again: () => void (stage = build()),
};
document.querySelector('nav')?.append(...Object.entries(actions).map(([name, act]) => button(name, act)));

let last = performance.now();
requestAnimationFrame(function frame(now) {
  requestAnimationFrame(frame);
  stage.update(Math.min(0.05, (now - last) / 1000));
  last = now;
});

/** For trying things from the console. */
Object.assign(window, { actions, box });
