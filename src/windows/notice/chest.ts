import { element } from '../../foundation/page/element';
import { artIcon } from '../pictures';

/** A chest that opens before the player's eyes. */
export const openingChest = (): HTMLElement =>
  element('div', { class: 'opening-chest' }, artIcon('poi/treasure'), artIcon('poi/treasureOpen'));
