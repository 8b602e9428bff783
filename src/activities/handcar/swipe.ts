/** A longer press is no swipe. */
const LONGEST_MS = 900;
/** The way up or down, as a share of the box and at least in pixels. Across it takes more. */
const SHARE = 0.06;
const LEAST = 28;
const ACROSS = 1.6;
/** How much longer it is in its own direction. */
const STRAIGHT = 1.3;

/** Tells of each swipe over the box, once it is long enough: one for each press. */
export function onSwipe(box: HTMLElement, swiped: (where: 'up' | 'down' | 'across') => void): void {
  let press: PointerEvent | undefined;
  box.addEventListener('pointerdown', (event) => {
    event.preventDefault();
    press = event;
  });
  for (const end of ['pointerup', 'pointercancel'] as const) box.addEventListener(end, () => (press = undefined));
  box.addEventListener('pointermove', (event) => {
    if (press?.pointerId !== event.pointerId) return;
    const [x, y] = [event.clientX - press.clientX, event.clientY - press.clientY];
    const far = Math.max(LEAST, SHARE * box.clientHeight);
    const isUpright = Math.abs(y) >= far && Math.abs(y) > STRAIGHT * Math.abs(x);
    const isLevel = Math.abs(x) >= ACROSS * far && Math.abs(x) > STRAIGHT * Math.abs(y);
    const isLate = event.timeStamp - press.timeStamp > LONGEST_MS;
    if (!isUpright && !isLevel && !isLate) return;
    press = undefined;
    if (!isLate) swiped(isLevel ? 'across' : y > 0 ? 'down' : 'up');
  });
}
