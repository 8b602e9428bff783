import { isLoggedIn } from '../../../foundation/client/auth';
import { enabled, prefs, pushPermission, pushReady, registerDevice, setPrefs } from '../../../foundation/client/notify';
import type { NotifyPrefs } from '../../../foundation/client/wire';
import { type Child, element } from '../../../foundation/page/element';
import { t, type TextKey } from '../../../foundation/text/strings';
import { notePushAsked } from '../../greetings/push';
import { section } from '../../page';
import { onOffButton } from './buttons';

/** The switches for the messages that reach the player while the game isn't open. */
export function notifySection(): Child {
  if (!isLoggedIn() || !enabled()) return false;
  const hint = element('p', { class: 'hint', attributes: { role: 'status' } });
  const say = (key: TextKey) => void (hint.textContent = t(key));
  const email = onOffButton('menu.notify.email', async () => say(await changeEmail()));
  const push = onOffButton('menu.notify.push', async () => say(await changePush()));
  let held: NotifyPrefs = { email: false, push: false, push_available: false };
  let permission: Awaited<ReturnType<typeof pushPermission>> = 'unavailable';

  const pushIsOn = () => held.push && permission === 'granted';

  function paint(): void {
    email.paint(held.email);
    push.paint(pushIsOn());
  }

  /** Saves a switch on the server, and returns the text to show under the switches. */
  async function save(change: { email: boolean } | { push: boolean }): Promise<TextKey> {
    const answer = await setPrefs(change);
    if (!answer) return 'menu.notify.offline';
    held = answer;
    paint();
    return 'menu.notify.hint';
  }

  const changeEmail = () => save({ email: !held.email });

  async function changePush(): Promise<TextKey> {
    notePushAsked();
    if (pushIsOn()) return save({ push: false });
    if (!held.push && (await save({ push: true })) === 'menu.notify.offline') return 'menu.notify.offline';
    await registerDevice({ ask: true, force: true });
    return readPermission();
  }

  async function readPermission(): Promise<TextKey> {
    permission = await pushPermission();
    paint();
    return held.push && permission === 'denied' ? 'menu.notify.pushDenied' : 'menu.notify.hint';
  }

  async function load(): Promise<void> {
    const answer = await prefs();
    if (!('email' in answer)) {
      say('notReady' in answer ? 'menu.notify.notReady' : 'menu.notify.offline');
      email.paint('–');
      return;
    }
    held = answer;
    say(await readPermission());
    email.made.disabled = push.made.disabled = false;
    push.made.hidden = !held.push_available;
  }

  for (const { made, paint: show } of [email, push]) {
    made.disabled = true;
    show('…');
  }
  push.made.hidden = true;
  say('menu.notify.hint');
  void load();
  return section('menu.notify', email.made, pushReady() && push.made, hint);
}
