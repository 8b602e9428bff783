import { vi } from 'vitest';

/** Replaces the clock, since slow machines can't tap quickly. The returned function lets time pass. */
export function manualClock(): (ms: number) => void {
  let now = performance.now();
  vi.spyOn(performance, 'now').mockImplementation(() => (now += 1));
  return (ms) => void (now += ms);
}

/** Sends one event of a pointer. */
export function sendPointer(
  target: Element | null,
  type: string,
  clientX: number,
  detail = 0,
  pointerType = 'touch',
): void {
  const event = new PointerEvent(type, { clientX, detail, pointerType, bubbles: true, cancelable: true });
  target?.dispatchEvent(Object.defineProperty(event, 'timeStamp', { value: performance.now() }));
}

/** `count`: the number of clicks in a row that the browser has counted. Some browsers don't count those of a thumb. */
export function tap(target: Element | null, clientX = 0, count = 1, pointerType = 'touch'): void {
  for (const type of ['pointerdown', 'pointerup']) sendPointer(target, type, clientX, 0, pointerType);
  sendPointer(target, 'click', clientX, count, pointerType);
}
