import { AnimationClip, NumberKeyframeTrack, Object3D, VectorKeyframeTrack } from 'three';
import { expect, test, vi } from 'vitest';
import { Clips } from './clips';

/** A clip that turns the body to an angle within some seconds, and moves it away meanwhile. */
const clip = (name: string, angle: number, seconds: number) =>
  new AnimationClip(name, seconds, [
    new NumberKeyframeTrack('Body.rotation[y]', [0, seconds], [0, angle]),
    new VectorKeyframeTrack('Body.position', [0, seconds], [0, 0, 0, 3, angle, 3]),
  ]);

function fighter(...clips: AnimationClip[]) {
  const figure = new Object3D();
  const body = new Object3D();
  body.name = 'Body';
  figure.add(body);
  const acts = new Clips(figure, clips);
  acts.play('idle');
  const wait = (seconds: number) => {
    for (let left = seconds; left > 0; left -= 0.05) acts.step(0.05);
  };
  return { acts, body, wait };
}

const all = ['Idle', 'Walk', 'Run', 'Attack', 'Death'].map((name) => clip(name, name === 'Idle' ? 0 : 1, 1));

test('after a strike the enemy idles on the spot', () => {
  const { acts, body, wait } = fighter(...all);
  wait(0.5);
  acts.strike(1400);
  wait(0.9);
  expect(body.rotation.y).toBeGreaterThan(0.8);
  expect([body.position.x, body.position.z]).toEqual([0, 0]);
  wait(0.5);
  expect(body.rotation.y).toBeCloseTo(0);
});

test('a dead enemy stays down, and is reported once', () => {
  const { acts, body, wait } = fighter(...all);
  const fallen = vi.fn();
  acts.strike(1400);
  expect(acts.die(fallen)).toBe(1);
  wait(3);
  expect(fallen).toHaveBeenCalledOnce();
  expect(body.rotation.y).toBeCloseTo(1);
  acts.rise();
  wait(1);
  expect(body.rotation.y).toBeCloseTo(0);
});

test('a model may name its clips differently, or lack some', () => {
  const { acts } = fighter(clip('Idle', 0, 1), clip('Bite', 1, 1));
  expect(acts.missing).toEqual(['Walk', 'Run', 'Attack', 'Death']);
  expect(new Clips(new Object3D(), [clip('Bite', 1, 1)], { attack: 'Bite' }).missing).not.toContain('Bite');
});
