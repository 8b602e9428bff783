import { element } from '../../foundation/page/element';
import { poiIconUrl } from '../../places/look';

export const typePicture = (type: string): HTMLImageElement =>
  element('img', { attributes: { src: poiIconUrl(type), alt: '', loading: 'lazy' } });
