import { expect, test, vi } from 'vitest';
import { element } from '../../foundation/page/element';
import { ScreenRun } from '../../places/card/run';
import type { BattleStage } from '../../stages/battle/battlestage';
import { enemyById } from './enemy';
import { mountEnemyModel } from './mount';

vi.mock('../../stages/models/models', () => ({
  loadModel: () => new Promise((resolve) => window.addEventListener('arrival', () => resolve({}))),
}));

test('a model that loads after the fight shows only beside the result', async () => {
  const seen: string[] = [];
  const stage = { glow: () => {}, fightStart: () => seen.push('fights'), emlek: () => seen.push('memory') };
  const run = new ScreenRun({ lock() {}, explore() {}, play() {}, restore() {} });
  const build = () => {
    seen.push('stands');
    return stage as unknown as BattleStage;
  };
  const enemy = mountEnemyModel(run, element('div'), enemyById('wolf', Math.random), 'faith', build);
  enemy.fight();
  enemy.markBeaten();
  window.dispatchEvent(new Event('arrival'));
  await new Promise((resolve) => setTimeout(resolve));
  expect(seen).toEqual([]);
  enemy.showAsMemory();
  expect(seen).toEqual(['stands', 'memory']);
});
