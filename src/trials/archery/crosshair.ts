const SVG = 'http://www.w3.org/2000/svg';

const FIGURE = 'M14.5 0a14.5 14.5 0 1 1-29 0 14.5 14.5 0 1 1 29 0M0-21.5v11M0 10.5v11M-21.5 0h11M10.5 0h11M0 0h.01';

export interface Crosshair {
  node: SVGSVGElement;
  show: (x: number, y: number, onMark: boolean) => void;
  hide: () => void;
}

/** Lies over the whole stage and moves without any work for the page's layout. */
export function crosshair(): Crosshair {
  const node = document.createElementNS(SVG, 'svg');
  node.setAttribute('class', 'crosshair');
  node.setAttribute('aria-hidden', 'true');
  const figure = document.createElementNS(SVG, 'g');
  // The wide one underneath is the outline.
  for (let i = 0; i < 2; i++) {
    const path = document.createElementNS(SVG, 'path');
    path.setAttribute('d', FIGURE);
    figure.append(path);
  }
  node.append(figure);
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
