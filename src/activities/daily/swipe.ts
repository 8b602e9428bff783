/** A longer press is no swipe. */
const LONGEST_MS = 900;
/** How many times farther a swipe goes in its own direction than across it. */
const STRAIGHT = 1.3;

/** How far the finger must go, in pixels. A direction without a distance doesn't count. */
interface Reach {
  across: number;
  upright?: number;
}

/** Calls `swiped` as soon as a swipe over the box is long enough, at most once for each press. */
export function onSwipe(box: HTMLElement, reach: () => Reach, swiped: (where: 'up' | 'down' | 'across') => void): void {
  let press: PointerEvent | undefined;
  let pressedAt = 0;
  box.addEventListener('pointerdown', (event) => {
    event.preventDefault();
    press = event;
    pressedAt = performance.now();
  });
  for (const end of ['pointerup', 'pointercancel', 'pointerleave'] as const) {
    box.addEventListener(end, ({ pointerId }) => {
      if (pointerId === press?.pointerId) press = undefined;
    });
  }
  box.addEventListener('pointermove', (event) => {
    if (press?.pointerId !== event.pointerId || performance.now() - pressedAt >= LONGEST_MS) return;
    const [x, y] = [event.clientX - press.clientX, event.clientY - press.clientY];
    const { across, upright = Infinity } = reach();
    const isUpright = Math.abs(y) >= upright && Math.abs(y) > STRAIGHT * Math.abs(x);
    const isLevel = Math.abs(x) >= across && Math.abs(x) > STRAIGHT * Math.abs(y);
    if (!isUpright && !isLevel) return;
    press = undefined;
    if (isLevel) swiped('across');
    else swiped(y > 0 ? 'down' : 'up');
  });
}
