import { element } from '../foundation/page/element';

/** A painted picture of public/icons. */
export const artIcon = (name: string, classes = ''): HTMLImageElement =>
  element('img', { class: `art-ico ${classes}`.trim(), attributes: { src: `icons/${name}.webp`, alt: '' } });

/** The quill behind a value that can be edited. */
export const szerkIkon = (): HTMLImageElement =>
  element('img', {
    class: 'szerk-ico',
    attributes: { src: 'icons/riddle/small/toll.png', alt: '', draggable: 'false' },
  });
