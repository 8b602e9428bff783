import { init as reportErrors } from './foundation/client/hibajelzes';
import './foundation/page/page.css';
import { accountDoors } from './pages/account/account';
import { doors } from './shell/doors';
import { maybeOffer, offerOwnedMaps } from './shell/maps/offers';
import { checkMapUpdate } from './shell/maps/updates';
import { wireCompass } from './shell/position/compass';
import { gotFix } from './shell/position/fix';
import { startGeolocation } from './shell/position/geolocation';
import { wirePicking } from './shell/position/picking';
import { loadPlaces, updatePlaceName } from './shell/position/placename';
import { boot } from './shell/start/boot';
import { demoRuns, enterDemo, wireDemoWalk } from './shell/start/demo';
import { wireNotice } from './windows/notice/notice';

reportErrors();
wireNotice();

accountDoors.demoRuns = demoRuns;
Object.assign(doors, {
  checkMapUpdate: () => void checkMapUpdate(),
  maybeOffer: (...at) => void maybeOffer(...at),
  offerOwnedMaps: () => void offerOwnedMaps(),

  enterDemo,
  isPlaced: gotFix,
  loadPlaces,
  startGeolocation,
  updatePlaceName,
  wireCompass,
  wireDemoWalk,
  wirePicking,
} satisfies Partial<typeof doors>);

void boot();
