/** The least way of a finger: in pixels, and as a share of the box. */
const LEAST = { px: 32, share: 0.1 };
/** How much more it must go sideways than up or down. */
const FLAT = 1.3;
const SLOWEST_MS = 900;

/** Tells of each swipe to the left or right over the box; one press makes one at most. */
export function onSwipe(box: HTMLElement, swiped: () => void): void {
  let from: { id: number; x: number; y: number; at: number } | undefined;
  const end = ({ pointerId }: PointerEvent) => {
    if (pointerId === from?.id) from = undefined;
  };
  box.addEventListener('pointerdown', (event) => {
    event.preventDefault();
    from = { id: event.pointerId, x: event.clientX, y: event.clientY, at: performance.now() };
  });
  box.addEventListener('pointermove', (event) => {
    if (event.pointerId !== from?.id || performance.now() - from.at >= SLOWEST_MS) return;
    const across = Math.abs(event.clientX - from.x);
    const upright = Math.abs(event.clientY - from.y);
    if (across < Math.max(LEAST.px, LEAST.share * box.clientWidth) || across <= FLAT * upright) return;
    from = undefined;
    swiped();
  });
  box.addEventListener('pointerup', end);
  box.addEventListener('pointercancel', end);
  box.addEventListener('pointerleave', end);
}
