import { element, type ElementOptions } from '../foundation/page/element';

/** A picture of public/icons that only adorns the text beside it. */
export const picture = (file: string, options: Pick<ElementOptions, 'id' | 'class'> = {}): HTMLImageElement =>
  element('img', { ...options, attributes: { src: `icons/${file}`, alt: '' } });

/** One of the painted icons, by its name without the extension. */
export const artIcon = (name: string, classes = ''): HTMLImageElement =>
  picture(`${name}.webp`, { class: `art-ico ${classes}`.trim() });

/** The quill after a value that can be edited. */
export const editIcon = (): HTMLImageElement => picture('riddle/small/toll.png', { class: 'szerk-ico' });
