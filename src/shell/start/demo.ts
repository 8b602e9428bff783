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
  if (start || !demoRuns()) return;
  // Otherwise a player without a position would stand where the demonstration ended.
  forgetView();
  // So the game returns to the real position from a clean state.
  location.reload();
}
