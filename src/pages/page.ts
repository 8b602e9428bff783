import { isLoggedIn } from '../foundation/client/auth';
import { listen } from '../foundation/events';
import { type Child, element } from '../foundation/page/element';
import { t, type TextKey } from '../foundation/text/strings';
import { poiIconUrl } from '../places/look';
import { showOnMap } from '../places/pins/spot';
import { textButton } from '../windows/form/form';
import { createWindow, type Opening, type WindowView } from '../windows/window';
import './page.css';

const pageWindow = createWindow('profile-popup');

/** A part of a page under its heading. */
export const section = (title: TextKey, ...content: Child[]): HTMLElement =>
  element('section', {}, element('h3', {}, t(title)), ...content);

/** Shows one of the player's pages in the window that they share. It closes when the player signs out. */
export const showPage = (title: string, ...content: Child[]): Opening => showSubpage({ title }, ...content);

/** Shows a page with an arrow that leads back to another one. */
export function showSubpage(head: Pick<WindowView, 'title' | 'back' | 'backLabel'>, ...content: Child[]): Opening {
  const opening = pageWindow.open({ ...head, content: [element('div', { id: 'profile-body' }, ...content)] });
  closeOnSignOut(opening);
  return opening;
}

/** Closes the window when the player who opened it signs out. */
export function closeOnSignOut({ signal, close }: Opening): void {
  if (isLoggedIn()) listen('kestrine:auth', () => !isLoggedIn() && close(), signal);
}

/** The picture of a type of place, for a list. */
export const typePicture = (type: string): HTMLImageElement =>
  element('img', { attributes: { src: poiIconUrl(type), alt: '', loading: 'lazy' } });

/** The button that leads from a window to a place on the map; none without a position, which old records lack. */
export const mapButton = (
  { lon, lat }: { lon: number | null; lat: number | null },
  closeWindow = pageWindow.close,
): Child =>
  lon !== null &&
  lat !== null &&
  textButton(t('msg.show'), () => {
    closeWindow();
    showOnMap(lon, lat);
  });
