import { expect, test, vi } from 'vitest';
import { allit } from '../../foundation/device/effects';
import { button } from '../../foundation/page/element';
import { createWindow } from '../../windows/window';
import { PopupEmbers } from './embers';

const hello = createWindow('hello-popup');
const field = () => hello.block.querySelector('canvas');

/** Whether anything requests the next frames. */
async function draws(): Promise<boolean> {
  const nextFrame = requestAnimationFrame.bind(window);
  const asked = vi.spyOn(window, 'requestAnimationFrame');
  for (let frame = 0; frame < 3; frame++) await new Promise(nextFrame);
  const { length } = asked.mock.calls;
  asked.mockRestore();
  return length > 0;
}

/** The mean colour of the sparks. */
function colour(): number[] {
  const { width = 0, height = 0 } = field() ?? {};
  const { data } = field()?.getContext('2d')?.getImageData(0, 0, width, height) ?? { data: [] };
  const sum = [0, 0, 0];
  for (let i = 0; i < data.length; i += 4) {
    for (const c of [0, 1, 2]) sum[c] = (sum[c] ?? 0) + (data[i + c] ?? 0) * (data[i + 3] ?? 0);
  }
  return sum;
}

test('embers rise over an open window only, while the player likes effects', async () => {
  allit(false);
  const embers = new PopupEmbers();
  embers.start();
  const go = button('Go', () => undefined);
  hello.open({ title: 'Hello', content: [go], mood: 'kek' });
  expect([await draws(), field()]).toEqual([false, null]);

  allit(true);
  expect(await draws()).toBe(true);
  const [red = 0, , blue = 0] = colour();
  expect(blue).toBeGreaterThan(red);
  const { x, y, width, height } = go.getBoundingClientRect();
  expect(document.elementFromPoint(x + width / 2, y + height / 2)).toBe(go);

  hello.block.classList.add('filled');
  expect([await draws(), field()]).toEqual([false, null]);
  hello.block.classList.remove('filled');
  expect(await draws()).toBe(true);

  hello.close();
  expect([await draws(), field()]).toEqual([false, null]);

  embers.stop();
  hello.open({ title: 'Hello', content: [] });
  allit(true);
  expect([await draws(), field()]).toEqual([false, null]);
});
