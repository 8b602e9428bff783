import { demoInfo, demoRuns, isInAccountLanguage } from '../../game/demo/demo';
import { runSetupDownload, setupShows } from './setup';

/** Follows a change of the account into a demonstration, or out of it. The running game enters one by itself. */
export function demoCheck(): void {
  const start = demoInfo();
  if (start && isInAccountLanguage() && setupShows()) void runSetupDownload(start.country ?? 'hu');
  // Back to the real position from a clean state.
  if (!start && demoRuns()) location.reload();
}
