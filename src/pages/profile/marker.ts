import { isLoggedIn } from '../../foundation/client/auth';
import { CONFIG } from '../../foundation/config/config';
import { listen } from '../../foundation/events';
import { avatarUrl } from '../../game/avatar/avatar';
import { onTap } from '../../places/pins/tap';
import { requireLogin } from '../account/account';
import { openPage } from '../opener';

/** The marker carries the player's picture while somebody is signed in. */
function paintMarkerFace(): void {
  const face = document.querySelector('#marker-img');
  const url = isLoggedIn() ? avatarUrl() : CONFIG.marker.image;
  // `kestrine:auth` is also announced whenever the connection changes.
  if (face && face.getAttribute('src') !== url) face.setAttribute('src', url);
}

/** Gives the player's marker its face, and lets a tap on it open the profile. */
export function wireMarker(): void {
  paintMarkerFace();
  listen('kestrine:auth', paintMarkerFace);
  listen('kestrine:avatar', paintMarkerFace);
  const marker = document.getElementById('marker');
  if (marker) onTap(marker, () => (isLoggedIn() ? openPage('showProfile') : requireLogin()));
}
