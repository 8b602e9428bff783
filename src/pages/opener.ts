import { lazyPart } from '../windows/part';

const pages = lazyPart(() => import('./pages'));

/** Opens one of the pages that the map doesn't need. */
export const openPage = (name: keyof typeof import('./pages')): void => pages.open((all) => all[name]());
