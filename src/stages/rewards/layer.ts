import { element } from '../../foundation/page/element';
import './rewards.css';

/** A point of the screen. */
export interface ScreenPoint {
  x: number;
  y: number;
}

let layer: HTMLElement | undefined;

/** Lies above every window and lets taps through. */
function fxLayer(): HTMLElement {
  layer ??= element('div', { id: 'fx-reteg', attributes: { 'aria-hidden': 'true' } });
  if (!layer.isConnected) document.body.append(layer);
  return layer;
}

/** Lets a picture play its part above all windows, from its place on, and then takes it away. */
export function play(
  picture: HTMLElement,
  { x, y }: ScreenPoint,
  frames: Keyframe[],
  timing: KeyframeAnimationOptions,
  done?: () => void,
): void {
  picture.style.translate = `calc(${x}px - 50%) calc(${y}px - 50%)`;
  fxLayer().append(picture);
  picture.animate(frames, { fill: 'forwards', ...timing }).onfinish = () => {
    picture.remove();
    done?.();
  };
}

/** How a picture stands off its place; its size is 1 when it is shown as drawn. */
export const offBy = (x: number, y: number, size: number): string => `translate(${x}px, ${y}px) scale(${size})`;

/** The middle of an element; none for one that isn't on the page or has no size. */
export function kozep(seen: Element | null | undefined): ScreenPoint | undefined {
  if (!seen?.isConnected) return undefined;
  const { x, y, width, height } = seen.getBoundingClientRect();
  return width === 0 && height === 0 ? undefined : { x: x + width / 2, y: y + height / 2 };
}
