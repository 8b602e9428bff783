import { drawn } from '../../foundation/page/element';

const FIGURE = 'M14.5 0a14.5 14.5 0 1 1-29 0 14.5 14.5 0 1 1 29 0M0-21.5v11M0 10.5v11M-21.5 0h11M10.5 0h11M0 0h.01';

export interface Crosshair {
  node: SVGSVGElement;
  show: (x: number, y: number, onMark: boolean) => void;
  hide: () => void;
}

/** Lies over the whole stage and moves without any work for the page's layout. */
export function crosshair(): Crosshair {
  const outline = drawn('path', { d: FIGURE });
  const figure = drawn('g', {}, outline, drawn('path', { d: FIGURE }));
  const node = drawn('svg', { class: 'crosshair', 'aria-hidden': 'true' }, figure);
  const place = node.createSVGTransform();
  const move = figure.transform.baseVal.appendItem(place);
  return {
    node,
    show(x, y, onMark) {
      move.setTranslate(x, y);
      node.classList.toggle('on-mark', onMark);
      node.classList.add('shown');
    },
    hide: () => node.classList.remove('shown'),
  };
}
