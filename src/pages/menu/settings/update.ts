import { isLoggedIn, online } from '../../../foundation/client/auth';
import { button, type Child, element } from '../../../foundation/page/element';
import { t } from '../../../foundation/text/strings';
import { legfeljebb } from '../../../foundation/wait';
import { serviceWorker } from '../../../platform/platform';
import { hint, whileDisabled } from './buttons';

const FETCH_TIMEOUT_MS = 10_000;
/** The offline worker answers at once, but may have to start first. */
const ANSWER_MS = 3000;

/** Fetches the newest version. If that fails, the stored one stays, and the result is false. */
async function bringNewest(): Promise<boolean> {
  try {
    // The offline worker leaves this request to the network.
    const signal = AbortSignal.timeout(FETCH_TIMEOUT_MS);
    if (!(await fetch(location.pathname, { method: 'HEAD', cache: 'no-store', signal })).ok) return false;
    const registration = await navigator.serviceWorker?.getRegistration();
    await registration?.update();
    const coming = registration?.installing;
    if (coming) await new Promise((resolve) => coming.addEventListener('statechange', resolve, { once: true }));
    return coming?.state !== 'redundant';
  } catch {
    return false;
  }
}

/** Whether another tab still plays the stored version, which keeps a newer one from starting. */
async function isHeldUp(): Promise<boolean> {
  const newer = (await navigator.serviceWorker?.getRegistration())?.waiting;
  if (!newer) return false;
  const answer = new Promise<boolean>((resolve) => {
    navigator.serviceWorker.addEventListener('message', () => resolve(true), { once: true });
    navigator.serviceWorker.addEventListener('controllerchange', () => resolve(false), { once: true });
    newer.postMessage('take over', []);
  });
  return (await legfeljebb(answer, ANSWER_MS)) ?? false;
}

/** Starts the newest version; the installed app gets its code with its package. */
export function updateSection(): Child {
  if (!serviceWorker) return false;
  const problem = element('p', { class: 'problem', attributes: { role: 'alert' } });

  async function update(): Promise<void> {
    problem.textContent = '';
    const isHere = await bringNewest();
    // Fetching may take minutes: a player who has gone back to the game gets the new version at the next start.
    if (!renew.isConnected) return;
    if (!isHere) problem.textContent = t('auth.errNetwork');
    else if (await isHeldUp()) problem.textContent = t('menu.reloadOtherTab');
    else location.reload();
  }

  const renew = button(t('menu.reload'), () => whileDisabled(renew, update), { id: 'set-reload' });
  return element(
    'section',
    {},
    element('div', { class: 'buttons' }, renew),
    problem,
    isLoggedIn() && !online() && hint('menu.offline'),
  );
}
