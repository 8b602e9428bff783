import { currentUser } from '../../foundation/client/auth';
import { prefs, pushPermission, pushReady, registerDevice } from '../../foundation/client/notify';
import { canReadStore, storedRecord } from '../../foundation/stored';
import { t } from '../../foundation/text/strings';
import { queueWindow } from '../../windows/line';
import { showNotice } from '../../windows/notice/notice';
import { picture } from '../../windows/pictures';
import { flash } from '../../windows/status';

const DENIED_MS = 6000;

/** When the player was asked about push messages, or decided without the question, in milliseconds since 1970. */
const PUSH_KERDES = storedRecord<number>({ name: 'pushAsk', read: Number, text: true });

const isAsked = () => !canReadStore() || PUSH_KERDES.get() !== undefined;

/** The player has decided, or was asked: the question never comes again on this device. */
export const notePushAsked = (): void => void PUSH_KERDES.set(Date.now());

async function allow(): Promise<void> {
  await registerDevice({ ask: true, force: true });
  if ((await pushPermission()) === 'denied') flash(t('menu.notify.pushDenied'), DENIED_MS);
}

function ask(): void {
  // Noted before the question opens: "Not now" and closing the game are answers, too.
  notePushAsked();
  showNotice({
    art: picture('riddle/small/harang.png'),
    parazs: 'kek',
    title: t('push.askTitle'),
    lines: [t('push.askText')],
    okLabel: t('push.askLater'),
    action: { label: t('push.askYes'), run: () => void allow() },
  });
}

/** Asks once, at a calm moment, whether the phone may tell of sieges. Only a yes leads to the phone's own question. */
export async function pushKerdes(): Promise<void> {
  const player = currentUser()?.id;
  if (!player || !pushReady() || isAsked()) return;
  const permission = await pushPermission();
  if (permission === 'granted' || permission === 'denied') notePushAsked();
  if (permission === 'unavailable' || isAsked()) return;
  const account = await prefs();
  if (!('push' in account) || !account.push || !account.push_available) return;
  queueWindow('push', { waits: () => currentUser()?.id === player && !isAsked(), open: ask });
}
