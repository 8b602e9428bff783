const ROADS = 'M-5 118Q70 96 128 104T228 76 345 92M128 104Q120 60 142 -5M228 76Q246 120 240 165';
const RIVER = 'M-5 34Q40 46 62 24T118 -10';

/** A piece of the map, in the colours that it has now. */
const LAND = `
<svg viewBox="0 0 340 160" preserveAspectRatio="xMidYMid slice" aria-hidden="true">
  <path fill="var(--ground-color)" d="M0 0H340V160H0z"/>
  <path fill="var(--forest)" d="M262-5Q250 22 282 34T345 40V-5zM-5 130Q34 126 52 165H-5z"/>
  <path fill="var(--field)" d="M158 8 226-5 240 44 170 62zM150 122 214 104 222 165H154z"/>
  <g fill="none" stroke-linecap="round">
    <path stroke="var(--water)" stroke-width="13" d="${RIVER}"/>
    <path stroke="var(--road-edge)" stroke-width="9" d="${ROADS}"/>
    <path stroke="var(--road)" stroke-width="6.5" d="${ROADS}"/>
  </g>
  <path fill="var(--house)" d="M84 72h13v9h-13zM101 66l11-3 3 9-11 3zM285 80h12v10h-12zM302 83h9v14h-9zM90 126h14v9h-14z"/>
</svg>`;

export function land(): DocumentFragment {
  const drawing = document.createElement('template');
  drawing.innerHTML = LAND;
  return drawing.content;
}
