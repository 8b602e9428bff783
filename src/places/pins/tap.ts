/** A press that moved further than this many pixels was a drag of the map. */
const POI_TAP_SLOP = 10;

/** Calls `tap` for taps and keys on something that stands on the map, but not for drags of the map. */
export function onTap(target: HTMLElement, tap: (event: MouseEvent) => void): void {
  let press: MouseEvent | undefined;
  target.addEventListener('pointerdown', (event) => (press = event));
  target.addEventListener('click', (event) => {
    event.stopPropagation();
    const from = press;
    press = undefined;
    const isKey = !from || event.detail === 0;
    if (isKey || Math.hypot(event.x - from.x, event.y - from.y) <= POI_TAP_SLOP) tap(event);
  });
}
