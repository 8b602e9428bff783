import { avatarStamp, clearAvatar } from '../game/avatar/avatar';
import { exportAll, mergeRemote } from '../game/chronicle/exchange';
import { clearChronicle } from '../game/chronicle/log';
import { hasUntold } from '../game/chronicle/placeops';
import { keepPending, pending } from '../game/inbox/messages';
import { fingerprint } from './fingerprint';
import { memory, remember } from './memory';

/**
 * Leaves of the game on this device only what the server lacks, as far as the rest comes from there again. False when it
 * lacks nothing.
 */
export function keepUnsaved(): boolean {
  const { changes, mark, sent, avatarAt } = memory();
  const known = new Set(sent);
  const rows = exportAll().filter(({ id }) => id && !known.has(id));
  const hasPicture = avatarStamp() !== avatarAt;
  const isSaved = changes.length === 0 && fingerprint() === mark && !hasPicture;
  if (isSaved && rows.length === 0 && pending().length === 0 && !hasUntold()) return false;

  remember({ cursor: '', missing: true, sent: [] });
  clearChronicle();
  mergeRemote(rows);
  keepPending();
  if (avatarAt > 0 && !hasPicture) {
    clearAvatar();
    remember({ avatar: 0, avatarAt: 0 });
  }
  return true;
}
