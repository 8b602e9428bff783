import {
  AnimationClip,
  Bone,
  BoxGeometry,
  Float32BufferAttribute,
  Group,
  MeshStandardMaterial,
  NumberKeyframeTrack,
  Skeleton,
  SkinnedMesh,
  Uint16BufferAttribute,
} from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import { element } from '../../foundation/page/element';
import { setBusy } from '../../foundation/page/loading';
import type { LoadedModel } from '../models/types';
import { BattleStage } from './battlestage';

const material = new MeshStandardMaterial({ color: 'white' });

/** A block whose raw points are in thousandths, as real models have them: only its bone makes it a metre high. */
function model(...names: string[]): LoadedModel {
  const geometry = new BoxGeometry(400, 1000, 300);
  const { count } = geometry.getAttribute('position');
  geometry.setAttribute('skinIndex', new Uint16BufferAttribute(new Uint16Array(4 * count), 4));
  const weights = Array.from({ length: 4 * count }, (_, i) => (i % 4 ? 0 : 1));
  geometry.setAttribute('skinWeight', new Float32BufferAttribute(weights, 4));
  const bone = new Bone();
  bone.name = 'Hips';
  const skeleton = new Skeleton([bone]);
  skeleton.boneInverses[0]?.makeScale(0.001, 0.001, 0.001);
  const body = new SkinnedMesh(geometry, material);
  body.add(bone);
  body.bind(skeleton, body.matrixWorld);
  const track = new NumberKeyframeTrack('Hips.rotation[y]', [0, 0.2], [0, 0.1]);
  return { scene: new Group().add(body), animations: names.map((name) => new AnimationClip(name, 0.2, [track])) };
}

const whole = model('Idle', 'Walk', 'Run', 'Attack', 'Death');
let host: HTMLElement;
const state = () => host.dataset['anim'];

beforeEach(() => {
  host = element('div');
  host.style.cssText = 'width: 320px; height: 180px';
  document.body.replaceChildren(host);
});

/** Lets the page lay out the stage, and then runs the stage for this many seconds of its own time. */
async function run(stage: BattleStage, seconds: number): Promise<void> {
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
  for (let left = seconds; left > 0; left -= 0.05) stage.update(0.05);
}

test('an enemy of any scale stands there at its height, falls, crumbles and is remembered', async () => {
  const stage = new BattleStage(host, whole, { height: 1.8, stageHeight: 2.2 });
  expect(stage.size.y).toBeCloseTo(1.8);
  await run(stage, 0.1);
  expect(stage.camera.position.z).toBeCloseTo(4.15, 1);
  expect(stage.renderer?.info.render.triangles).toBeGreaterThan(12);

  stage.flash();
  stage.attack();
  const gone = vi.fn();
  expect(stage.die(() => stage.porlad(500, gone))).toBeGreaterThan(0);
  expect(stage.die()).toBe(0);
  await run(stage, 0.5);
  expect([state(), gone.mock.calls.length]).toEqual(['porlad', 0]);
  await run(stage, 0.5);
  expect([state(), gone.mock.calls.length]).toEqual(['elporladt', 1]);
  stage.emlek();
  expect([state(), stage.porlad()]).toEqual(['emlek', 0]);
  expect([material.opacity, material.transparent, material.emissive.getHex()]).toEqual([1, false, 0]);
  stage.dispose();
});

test('the loading ring stays until the enemy is drawn', async () => {
  setBusy(host, true);
  const stage = new BattleStage(host, whole);
  const ring = () => host.querySelector('.loading-layer');
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
  expect(ring()).not.toBeNull();
  stage.update(0);
  expect(ring()).toBeNull();
  expect(stage.renderer?.info.render.triangles).toBeGreaterThan(12);
  stage.dispose();
});

test('an enemy that can only idle stands still until the fight, and stops where it dies', () => {
  const stage = new BattleStage(host, model('Idle'));
  expect(state()).toBe('allokep');
  stage.fightStart();
  expect(state()).toBe('alapallas');
  expect(stage.die()).toBe(0);
  expect(state()).toBe('halal');
  stage.dispose();
});

test('the camera’s circle around the enemy ends with the countdown at any frame rate', async () => {
  const stage = new BattleStage(host, whole);
  await run(stage, 0.05);
  const now = vi.spyOn(performance, 'now').mockReturnValue(0);
  stage.orbit(3000);
  now.mockReturnValue(1500);
  stage.update(0.05);
  expect(stage.camera.position.z).toBeLessThan(-1);
  now.mockReturnValue(3000);
  stage.update(0.05);
  expect(stage.camera.position.x).toBe(0);
  now.mockRestore();
  stage.dispose();
});

test('a context lost for a moment ends nothing; one that stays away is told once and ends the drawing only', async () => {
  const stage = new BattleStage(host, whole);
  await run(stage, 0.05);
  stage.onLost = vi.fn();
  stage.renderer?.forceContextLoss();
  await run(stage, 2);
  expect(stage.renderer?.domElement.checkVisibility({ visibilityProperty: true })).toBe(false);
  stage.renderer?.forceContextRestore();
  await expect.poll(() => stage.renderer?.getContext().isContextLost()).toBe(false);
  await run(stage, 2);
  expect(stage.renderer?.domElement.checkVisibility({ visibilityProperty: true })).toBe(true);
  expect([stage.lost, stage.renderer?.info.render.triangles]).toEqual([false, expect.toSatisfy((n) => n > 11)]);
  stage.renderer?.forceContextLoss();
  await run(stage, 4);
  expect(stage.lost).toBe(true);
  const steps = stage.kockak;
  stage.attack();
  stage.update(0.05);
  stage.dispose();
  expect([stage.kockak, host.childElementCount, host.className]).toEqual([steps, 0, '']);
  expect(stage.onLost).toHaveBeenCalledOnce();
});

test('twenty fights take no drawing context from the map', async () => {
  const map = document.createElement('canvas').getContext('webgl2');
  // A page has sixteen: with the seventeenth, it loses the oldest.
  for (let fight = 0; fight < 20; fight++) await run(new BattleStage(host, whole), 0.05);
  expect([map?.isContextLost(), host.childElementCount]).toEqual([false, 1]);
});
