import { isLoggedIn } from '../foundation/client/auth';
import { listen } from '../foundation/events';
import { createWindow, type Opening } from '../windows/window';

const pageWindow = createWindow('profile-popup');

/** Shows one of the player's pages in the window that they share. It closes when the player signs out. */
export function showPage(title: string, ...content: (Node | string)[]): Opening {
  const opening = pageWindow.open({ title, content });
  const signedIn = isLoggedIn();
  listen('kestrine:auth', () => signedIn && !isLoggedIn() && opening.close(), opening.signal);
  return opening;
}
