import { element } from '../../foundation/page/element';
import { poiIconUrl } from '../../places/look';

/** The picture of a type of place; an old record may name a type that the game no longer has. */
export const typePicture = (type: string): HTMLImageElement =>
  element('img', {
    attributes: { src: poiIconUrl(type as Parameters<typeof poiIconUrl>[0]), alt: '', loading: 'lazy' },
  });
