import { avatarStamp, clearAvatar } from '../game/avatar/avatar';
import { exportAll, mergeRemote } from '../game/chronicle/exchange';
import { clearChronicle } from '../game/chronicle/log';
import { hasUnsentPlaces } from '../game/chronicle/placeops';
import { keepPendingMessages, pending } from '../game/inbox/messages';
import { fingerprint } from './fingerprint';
import { syncState, remember } from './memory';

/**
 * Removes the parts of the game that the server has and can send again, so that only the unsaved part stays on this
 * device. False if nothing is unsaved.
 */
export function keepUnsaved(): boolean {
  const { changes, mark, sent, avatarAt } = syncState();
  const known = new Set(sent);
  const rows = exportAll().filter(({ id }) => id && !known.has(id));
  const hasPicture = avatarStamp() !== avatarAt;
  const isSaved = changes.length === 0 && fingerprint() === mark && !hasPicture;
  if (isSaved && rows.length === 0 && pending().length === 0 && !hasUnsentPlaces()) return false;

  remember({ cursor: '', missing: true, sent: [] });
  clearChronicle();
  mergeRemote(rows);
  keepPendingMessages();
  if (avatarAt > 0 && !hasPicture) {
    clearAvatar();
    remember({ avatar: 0, avatarAt: 0 });
  }
  return true;
}
