import { expect, test } from 'vitest';
import { ScreenRun } from '../../places/card/run';
import '../../windows/window.css';
import { gameScene } from './scene';
import './frame.css';

test('a word still fits its picture when the phone is turned', async () => {
  const { box, say } = gameScene(new ScreenRun({ lock() {}, explore() {}, play() {}, restore() {} }));
  document.body.append(box);
  const turn = (width: number) => (box.style.width = `${width}px`);
  turn(800);
  say('Entwischt!');
  const word = box.querySelector('strong') as HTMLElement;
  const size = () => Number.parseFloat(getComputedStyle(word).fontSize);
  const large = size();
  turn(300);
  await expect.poll(() => word.scrollWidth - word.clientWidth).toBeLessThanOrEqual(1);
  turn(800);
  await expect.poll(size).toBe(large);
});
