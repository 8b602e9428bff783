import { svgElement } from '../../foundation/page/element';

const FIGURE = 'M14.5 0a14.5 14.5 0 1 1-29 0 14.5 14.5 0 1 1 29 0M0-21.5v11M0 10.5v11M-21.5 0h11M10.5 0h11M0 0h.01';

export interface Crosshair {
  node: SVGSVGElement;
  show: (x: number, y: number, onMark: boolean) => void;
  hide: () => void;
}

/** The whole SVG is moved: moving a part inside it would make the browser lay out the page in each frame. */
export function crosshair(): Crosshair {
  const outline = svgElement('path', { d: FIGURE });
  const look = { class: 'crosshair', 'aria-hidden': 'true', viewBox: '-24 -24 48 48' };
  const node = svgElement('svg', look, outline, svgElement('path', { d: FIGURE }));
  return {
    node,
    show(x, y, onMark) {
      node.style.translate = `${x}px ${y}px`;
      node.classList.toggle('on-mark', onMark);
      node.classList.add('shown');
    },
    hide: () => node.classList.remove('shown'),
  };
}
