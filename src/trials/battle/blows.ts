import { CONFIG } from '../../foundation/config/config';
import { wantsLessMotion } from '../../foundation/device/effects';
import { element } from '../../foundation/page/element';
import { randomBetween } from '../../foundation/rng';
import { t } from '../../foundation/text/strings';
import type { GameScene } from '../../quests/frame/scene';
import type { BattleStage } from '../../stages/battle/battlestage';
import type { HealthBar } from './healthbar';

const { hitFx, reaction } = CONFIG.enemies;

const CRITICAL_MS = 900;
const VIGNETTE_MS = 450;
const BAR_MS = 300;

/** The effects of a plain hit and of a critical one on the stage. Times are milliseconds. */
const HIT = { color: 0xff3322, flashMs: hitFx.flashMs, stopMs: hitFx.hitStopMs, shake: 0.3, shakeMs: 170 };
const CRITICAL = {
  // Darker than the gold that is seen: it is emitted light, and a paler colour would wash out to yellow.
  color: 0x8a6422,
  flashMs: hitFx.flashMs * 1.4,
  stopMs: hitFx.critStopMs,
  shake: 0.75,
  shakeMs: 280,
};
/** How far a critical hit makes the camera jump closer, as a share of its distance. */
const PUNCH = { by: 0.07, ms: 280 };

const somewhere = (from: number, to: number) => `${randomBetween(from, to)}%`;

export function strikeBar({ node }: Pick<HealthBar, 'node'>): void {
  node.animate({ filter: ['brightness(2.2)', 'none'], translate: ['0 3px', '0 -2px', 'none'] }, BAR_MS);
}

export function showHurt(scene: GameScene, bar: HealthBar, stage: BattleStage | undefined, damage: number): void {
  if (!hitFx.enabled) return;
  const share = damage / reaction.miss[1];
  scene.show(element('i', { class: 'battle-hurt' }), VIGNETTE_MS);
  strikeBar(bar);
  scene.rise(`−${damage}`, 'bad', somewhere(30, 70));
  if (wantsLessMotion()) return;
  // The picture is enlarged by as much as it moves aside. Otherwise the page would show beside it.
  const { clientWidth, clientHeight } = scene.box;
  const scale = 1 + 2 * Math.max(9 / clientWidth, 4 / clientHeight);
  const translate = ['0', '-9px 4px', '8px -3px', '-5px 2px', '3px', '0'];
  scene.box.animate({ translate, scale: [1, scale, scale, scale, scale, 1] }, hitFx.shakeMs);
  stage?.shake(Math.min(1.5, 0.55 + share * 0.75), hitFx.shakeMs);
}

interface LandedHit {
  damage: number;
  critical: boolean;
  last: boolean;
  /** Where the blow struck, in pixels of the stage's box. */
  at?: { x: number; y: number };
}

/** The last blow doesn't halt the scene: slow motion follows it. */
export function showHit(
  scene: GameScene,
  bar: HealthBar,
  stage: BattleStage | undefined,
  { damage, critical, last, at }: LandedHit,
): void {
  if (!hitFx.enabled) return;
  strikeBar(bar);
  // Without `at`, the damage of the last blow rises above the "K.O."; praise for a critical one always stands below.
  const [left, top] = at ? [`${at.x}px`, `${at.y}px`] : [somewhere(42, 58), last ? '20%' : ''];
  scene.rise(`−${damage}`, critical ? 'critical' : '', left, top);
  if (critical) scene.show(element('em', { class: last ? 'acclaim last' : 'acclaim' }, t('battle.crit')), CRITICAL_MS);
  const { color, flashMs, stopMs, shake, shakeMs } = critical ? CRITICAL : HIT;
  stage?.flash(color, flashMs);
  if (!last) stage?.hitStop(stopMs);
  if (wantsLessMotion()) return;
  stage?.shake(shake, shakeMs);
  if (critical) stage?.punch(PUNCH.by, PUNCH.ms);
}
