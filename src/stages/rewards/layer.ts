import { element } from '../../foundation/page/element';
import './rewards.css';

export interface ScreenPoint {
  x: number;
  y: number;
}

let layer: HTMLElement | undefined;

/** The layer for `play`, which lies above every window and lets taps through. */
function fxLayer(): HTMLElement {
  layer ??= element('div', { id: 'fx-reteg', attributes: { 'aria-hidden': 'true' } });
  if (!layer.isConnected) document.body.append(layer);
  return layer;
}

/** Animates a picture above all windows, starting at a point of the screen, and then removes it. */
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

/** The CSS transform that moves a picture off its place and scales it. */
export const offBy = (x: number, y: number, size: number): string => `translate(${x}px, ${y}px) scale(${size})`;

/** The middle of an element; none for one that isn't on the page or has no size. */
export function kozep(seen: Element | null | undefined): ScreenPoint | undefined {
  if (!seen?.isConnected) return undefined;
  const { x, y, width, height } = seen.getBoundingClientRect();
  return width === 0 && height === 0 ? undefined : { x: x + width / 2, y: y + height / 2 };
}
