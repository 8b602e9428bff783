import { demoInfo, demoRuns, isInAccountLanguage } from '../../game/demo/demo';
import { forgetView } from '../viewer/address';
import { runSetupDownload, setupShows } from './setup';

/**
 * After a change of the account, downloads a demonstration's map, or ends the demonstration that is running. The
 * running game enters a demonstration by itself.
 */
export function demoCheck(): void {
  const start = demoInfo();
  if (start && isInAccountLanguage() && setupShows()) void runSetupDownload(start.country ?? 'hu');
  // Reloads the page, so that the game returns to the real position from a clean state.
  if (start || !demoRuns()) return;
  // Otherwise a player without a position would stand where the demonstration ended.
  forgetView();
  location.reload();
}
