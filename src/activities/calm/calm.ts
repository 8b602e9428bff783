import { type Child, element } from '../../foundation/page/element';
import './calm.css';

/** A quiet pastime over the whole display: the stage in front of a painted land, with texts and buttons below. */
export function calmView(scenery: string, stage: HTMLElement, ...foot: Child[]): HTMLElement {
  const land = element('img', { class: 'calm-land', attributes: { src: scenery, alt: '' } });
  const calm = element('div', { class: 'calm' }, land, stage, element('div', { class: 'calm-foot' }, ...foot));
  // Marks each picture once it has loaded, also those added later. `load` events don't bubble, but can be captured.
  calm.addEventListener('load', ({ target }) => (target as Element).classList.add('there'), { capture: true });
  return calm;
}
