import { wireActivities } from '../../activities/activities';
import { wireBlessing } from '../../activities/blessing/blessing';
import { wireForaging } from '../../activities/foraging/foraging';
import { wireHealing } from '../../activities/healing/healing';
import { CONFIG } from '../../foundation/config/config';
import { wireMissions } from '../../pages/boards/boards';
import { wireFreeCompass } from '../../pages/compass/pill';
import { wireEagle } from '../../pages/eagle/eagle';
import { wireGreetings } from '../../pages/greetings/greetings';
import { wireHud } from '../../pages/hud/hud';
import { wireMailFlag } from '../../pages/inbox/envelope';
import { wireMarket } from '../../pages/market/door';
import { wireMenu } from '../../pages/menu/opener';
import { wireMarker } from '../../pages/profile/marker';
import { wireTour } from '../../pages/tours/tours';
import { wireTutorial } from '../../pages/tutorial/tutorial';
import { wireMadeFronts } from '../../places/card/fronts/fronts';
import { wirePins } from '../../places/pins/claim';
import { wireMapFront } from '../../quests/front/mapfront';
import { PopupEmbers } from '../../stages/embers/embers';
import { start as startAudio } from '../../stages/sound/audio';
import { wireTrials } from '../../trials/trials';
import { watchAccuracy } from '../position/accuracy';
import { wireCompass } from '../position/compass';
import { wireDemoWalk } from '../position/demowalk';
import { wirePicking } from '../position/picking';

/** Sets up the map's controls, the places, the game's pages and the sound on the running map. */
export function wireFeatures(): void {
  wireMapControls();
  wirePlaces();
  wirePages();
  startAudio();
  new PopupEmbers(CONFIG.ui.popupEmbers).start();
}

function wireMapControls(): void {
  wirePicking();
  wireDemoWalk();
  wireMenu();
  wireCompass();
  wireFreeCompass();
  watchAccuracy();
}

/** The order of these lines is the order of a place's bars and buttons. */
function wirePlaces(): void {
  wirePins();
  wireMapFront();
  wireMadeFronts();
  wireTrials();
  wireForaging();
  wireHealing();
  wireBlessing();
  wireActivities();
  wireMissions();
  wireTour();
  wireEagle();
}

function wirePages(): void {
  // Experience flies to the menu's button, which must be there already.
  wireHud();
  wireMarker();
  wireTutorial();
  wireGreetings();
  wireMarket();
  wireMailFlag();
}
