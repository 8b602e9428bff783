import { element } from '../../foundation/page/element';
import './marker.css';

/** The page element of the player's marker, with its picture. A drag that starts on it moves the map. */
export function markerElement(picture: string): HTMLElement {
  const face = element('img', { id: 'marker-img', attributes: { alt: '', src: picture } });
  return element('div', { id: 'marker', class: 'cam-pass', attributes: { hidden: true } }, face);
}
