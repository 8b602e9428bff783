/** Sends one event of a pointer. */
export function point(target: Element | null, type: string, clientX: number, detail = 0, pointerType = 'touch'): void {
  target?.dispatchEvent(new PointerEvent(type, { clientX, detail, pointerType, bubbles: true, cancelable: true }));
}

/** `count`: how many clicks in a row the browser has counted. Not all count those of a thumb. */
export function tap(target: Element | null, clientX = 0, count = 1, pointerType = 'touch'): void {
  for (const type of ['pointerdown', 'pointerup']) point(target, type, clientX, 0, pointerType);
  point(target, 'click', clientX, count, pointerType);
}
