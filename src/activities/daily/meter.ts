import { element } from '../../foundation/page/element';
import { percent } from '../../game/player/share';
import type { Accuracy } from './blow';
import './meter.css';

const STAMP_MS = 700;

/** A strip on which a marker swings: gold in its middle, and a weaker band on each side of that. */
export interface SwingMeter {
  node: HTMLElement;
  /** Moves the marker: 0 is the left end of the strip, 1 the right end. */
  set: (at: number) => void;
  /** Shows for a moment where the player struck, and how well. */
  stamp: (how: Accuracy) => void;
}

/** `gold` is half the width of the gold band, `edge` the width of each weak one, as shares of the strip. */
export function swingMeter(gold: number, edge: number): SwingMeter {
  const marker = element('i', { class: 'marker' });
  const bands = [gold + edge, gold].map((half) => {
    const band = element('b');
    band.style.width = percent(2 * half);
    return band;
  });
  const node = element('div', { class: 'swing-meter', attributes: { 'aria-hidden': 'true' } }, ...bands, marker);
  let place = 'translateX(0)';
  return {
    node,
    set(at) {
      place = `translateX(${percent(at)})`;
      marker.style.transform = place;
    },
    stamp(how) {
      const stamp = element('i', { class: `stamp ${how}` });
      stamp.style.transform = place;
      node.append(stamp);
      stamp.animate({ opacity: [1, 1, 0] }, STAMP_MS).addEventListener('finish', () => stamp.remove());
    },
  };
}
