import { isLoggedIn, online } from '../../../foundation/client/auth';
import { button, type Child, element } from '../../../foundation/page/element';
import { t } from '../../../foundation/text/strings';
import { serviceWorker } from '../../../platform/platform';
import { hint, whileDisabled } from './lever';

const PATIENCE_MS = 10_000;

/** Whether the game could be fetched anew. The offline worker leaves this request to the network. */
async function hostAnswers(): Promise<boolean> {
  try {
    const signal = AbortSignal.timeout(PATIENCE_MS);
    return (await fetch(location.pathname, { method: 'HEAD', cache: 'no-store', signal })).ok;
  } catch {
    return false;
  }
}

async function dropStoredGame(): Promise<void> {
  try {
    const workers = (await navigator.serviceWorker?.getRegistrations()) ?? [];
    await Promise.all(workers.map((worker) => worker.unregister()));
    await Promise.all((await caches.keys()).map((name) => caches.delete(name)));
  } catch (error) {
    console.warn('frissítés:', error);
  }
}

/** Fetches the whole game anew; the installed app gets its code with its package. */
export function updateSection(): Child {
  if (!serviceWorker) return false;
  const problem = element('p', { class: 'problem', attributes: { role: 'alert' } });

  async function update(): Promise<void> {
    problem.textContent = '';
    if (await hostAnswers()) {
      await dropStoredGame();
      location.reload();
    } else problem.textContent = t('auth.errNetwork');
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
