import { CONFIG } from '../../foundation/config/config';
import { wantsLessMotion } from '../../foundation/device/effects';
import { element } from '../../foundation/page/element';
import { typewriter } from '../../foundation/page/typewriter';
import { randomText } from '../../foundation/text/series';
import type { ScreenRun } from './run';

/** Pixels: the least height of the scroll bar's thumb. */
const LEAST_THUMB = 22;

/** A random one of the stories about a type of place. */
export const poiDescription = (type: string, random = Math.random): string => randomText(`poi.${type}.desc`, random);

/** A story in a scrolling box, written letter by letter. `told`: the player has seen it, so it appears at once. */
export function storyBlock(text: string, run: ScreenRun, told = false): HTMLElement {
  const box = element('div', { id: 'poi-story-text', attributes: { tabindex: 0 } });
  const thumb = element('span', { id: 'poi-story-thumb' });
  const rail = element('div', { id: 'poi-story-rail', attributes: { 'aria-hidden': 'true' } }, thumb);
  const block = element('div', { id: 'poi-story' }, box, rail);

  function paint(): void {
    const { clientHeight: seen, scrollHeight: all } = box;
    const max = all - seen;
    const scrolls = seen > 0 && max > 2;
    // Elastic scrolling may go beyond both ends of the text.
    const at = Math.min(max, Math.max(0, box.scrollTop));
    block.classList.toggle('scrolls', scrolls);
    block.classList.toggle('more-above', scrolls && at > 1);
    block.classList.toggle('more-below', scrolls && at < max - 1);
    if (!scrolls) return;
    const length = rail.clientHeight;
    const height = Math.round(Math.max(LEAST_THUMB, (length * seen) / all));
    thumb.style.height = `${height}px`;
    thumb.style.transform = `translateY(${Math.round(((length - height) * at) / max)}px)`;
  }

  const { typewriter: writes, ...pace } = CONFIG.poi.story;
  const writing = typewriter(box, text, {
    ...pace,
    instant: told || !writes || wantsLessMotion(),
    scroller: box,
    onDone: paint,
  });
  run.signal.addEventListener('abort', writing.stop);

  function follow({ clientY }: PointerEvent): void {
    writing.unfollow();
    const { top, height } = rail.getBoundingClientRect();
    const share = (clientY - top - thumb.offsetHeight / 2) / Math.max(1, height - thumb.offsetHeight);
    box.scrollTop = Math.min(1, Math.max(0, share)) * (box.scrollHeight - box.clientHeight);
  }
  rail.addEventListener('pointerdown', (event) => {
    rail.setPointerCapture(event.pointerId);
    follow(event);
  });
  rail.addEventListener('pointermove', (event) => rail.hasPointerCapture(event.pointerId) && follow(event));
  for (const type of ['wheel', 'touchstart'] as const) {
    box.addEventListener(type, writing.unfollow, { passive: true });
  }
  box.addEventListener('click', writing.finish);
  box.addEventListener('scroll', paint, { passive: true });
  const sizes = new ResizeObserver(paint);
  sizes.observe(box);
  run.signal.addEventListener('abort', () => sizes.disconnect());
  return block;
}
