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
  // A clean start brings the game back to the real position. With the stored view, a player whose device gives no
  // position would start where the demonstration ended.
  forgetView();
  location.reload();
}
