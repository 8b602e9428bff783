import { currentUser } from '../../foundation/client/auth';
import { LOCALE } from '../../foundation/text/strings';
import { demoInfo, demoRuns } from '../../game/demo/demo';
import { viewer } from '../../view/live';
import { enterDemo } from '../position/demowalk';
import { runSetupDownload, setupShows } from './setup';

/** Follows a change of the account into a demonstration, or out of it. */
export function demoCheck(): void {
  const start = demoInfo();
  if (!start) {
    // Back to the real position from a clean state.
    if (demoRuns()) location.reload();
    return;
  }
  const { lang } = currentUser() ?? {};
  // The game is about to reload in the account's language.
  if (lang && lang !== LOCALE) return;
  if (setupShows()) void runSetupDownload(start.country ?? 'hu');
  else if (viewer()) enterDemo();
}
