import { expect, test, vi } from 'vitest';
import { element } from '../../foundation/page/element';
import type { MapScene } from '../../view/scene/scene3d';
import { watchGraphics } from './graphics';

/** Whether the notice is there after this many seconds. */
function told(seconds: number): boolean {
  vi.advanceTimersByTime(1000 * seconds);
  return document.getElementById('notice-popup')?.hidden === false;
}

test('a notice tells of lost graphics only while the player sees a dark map', () => {
  vi.useFakeTimers();
  const hidden = vi.spyOn(document, 'hidden', 'get');
  let isLost = false;
  const domElement = element('canvas');
  watchGraphics({
    renderer: { domElement, getContext: () => ({ isContextLost: () => isLost }) },
  } as unknown as MapScene);
  const goesBlack = (on: boolean) => {
    isLost = on;
    if (!on) domElement.dispatchEvent(new Event('webglcontextrestored'));
  };

  goesBlack(true);
  expect(told(4)).toBe(false);
  goesBlack(false);
  expect(told(4)).toBe(false);
  hidden.mockReturnValue(true);
  goesBlack(true);
  expect(told(60)).toBe(false);
  hidden.mockReturnValue(false);
  expect([told(4), told(3)]).toEqual([false, true]);
  goesBlack(false);
  expect(told(0)).toBe(false);
  goesBlack(true);
  expect(told(7)).toBe(true);
  // Told once, whatever the player answers.
  document.getElementById('notice-ok')?.click();
  expect(told(60)).toBe(false);
  vi.useRealTimers();
});
