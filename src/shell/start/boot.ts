import { load as loadGameSettings } from '../../foundation/client/gamestate';
import { restore } from '../../foundation/client/auth';
import { QS } from '../../foundation/config/switches';
import { listen } from '../../foundation/events';
import { applyStaticStrings, loadStrings, pickLocale, t } from '../../foundation/text/strings';
import { setWeatherCountry, weather } from '../../map/weather/now';
import { isInUse } from '../../map/worker/filestore';
import { adoptMaps, mapClient, seedStartCountry, startCountry } from '../../maps/openmaps';
import { handleMailLinks } from '../../pages/account/account';
import { load as loadSharedPlaces } from '../../places/made/custompoi';
import { biztonsagos, nev } from '../../platform/platform';
import { start as startSync } from '../../sync/sync';
import { applyDaytime } from '../viewer/look/daypart';
import { applyWeatherToScene } from '../viewer/look/look';
import { applyStyleTheme, temaIgazit } from '../viewer/look/sheet';
import { askUntilTold } from './ask';
import { demoCheck } from './demo';
import { loadGame } from './game';
import { loadLabelFont } from './labelfont';
import { showLegalPage, wantedLegalPage } from '../legal/legal';
import { registerServiceWorker } from '../offline/register';
import { showNoStrings, showUnsupported } from './refusals';
import { enterGame, setupFiokGombok, showMapTrouble, showOtherTab, showSetup, wireSetup } from './setup';
import { canPlay, type Device } from './unsupported';
import { canDraw } from './webgl';

/** The offline worker is registered only after this time: the start needs the network for itself. */
const OFFLINE_AFTER_MS = 4000;
const TRY_AGAIN_MS = 2000;
const LOOK_AGAIN_MS = 300;

/** Takes the page from its loading cover to the map, or to the screen that says what is missing. */
export async function boot(): Promise<void> {
  await stylesReady();
  const legalPage = wantedLegalPage();
  if (legalPage) {
    await showLegalPage(legalPage);
    return;
  }
  // Once the page has loaded, browsers look here for its language, and offer to translate from it.
  document.documentElement.lang = pickLocale();
  if (!(await loadStrings())) {
    showNoStrings();
    return;
  }
  applyStaticStrings();
  // Mail links also work on a device without a map.
  void handleMailLinks();
  followServer();
  setWeatherCountry(startCountry() ?? null);
  await applyStyleTheme();
  await loadLabelFont();
  applyDaytime();
  wireSetup();

  freeMapsWhenLeft();
  const device = await examine();
  if (!canPlay(device)) {
    showUnsupported(device);
    return;
  }
  setTimeout(() => void registerServiceWorker(), OFFLINE_AFTER_MS);
  await openAndStart(device);
}

/**
 * Waits for the style sheets of the game and its theme. index.html shows the page even while they are late, but no
 * screen works without the game's sheets, and without the theme's colours the map is black.
 */
async function stylesReady(): Promise<void> {
  while (document.querySelector('link:is(#theme-css, [href^="./assets/"])[media]')) {
    await new Promise((resolve) => setTimeout(resolve, LOOK_AGAIN_MS));
  }
}

/** Handles the game server's news whenever it arrives; the start doesn't wait for it. */
function followServer(): void {
  listen('kestrine:auth', () => {
    setupFiokGombok();
    demoCheck();
  });
  void restore();
  startSync();
  askUntilTold(loadSharedPlaces);
  listen('kestrine:game', () => {
    applyWeatherToScene();
    void temaIgazit();
  });
  askUntilTold(loadGameSettings);
}

/**
 * Ends the tile worker when the player leaves the page, and reloads the page for a player who goes back to it. Browsers
 * keep such a page in their back/forward cache, with its map files open. Where only one page can open these files, the
 * next start would wait in vain.
 */
function freeMapsWhenLeft(): void {
  window.addEventListener('pagehide', () => mapClient.end());
  window.addEventListener('pageshow', ({ persisted }) => persisted && location.reload());
}

async function examine(): Promise<Device> {
  const check = await mapClient.check().catch((error: Error) => ({ error: error.message }));
  return { check, secure: biztonsagos(), platform: nev, userAgent: navigator.userAgent };
}

/** Starts the game on the stored maps; a player without a map chooses one first. */
async function openAndStart(device: Device): Promise<void> {
  try {
    if (QS.has('reset') && confirm(t('setup.confirmReset'))) {
      await whenFree(() => mapClient.remove());
      location.replace(location.pathname);
      return;
    }
    const { hasMap } = await mapClient.status();
    if (!hasMap) {
      await offerMap(device);
      return;
    }
    // Both are slow: the game's code loads while the maps open.
    loadGame().catch(() => undefined);
    const opened = await whenFree(mapClient.open);
    await adoptMaps(opened.maps);
    await seedStartCountry(weather.data);
    await enterGame(opened);
  } catch (error) {
    console.warn('[kestrine] indítás:', error);
    showMapTrouble(error);
  }
}

/**
 * Offers a map only on a device that can draw it. Players who already have one aren't refused: the graphics may soon
 * work again.
 */
async function offerMap(device: Device): Promise<void> {
  const webgl = await canDraw();
  if (!webgl) {
    showUnsupported({ ...device, webgl });
    return;
  }
  showSetup();
  // The account may have been restored before the screen showed.
  demoCheck();
}

/** Retries `work` for as long as another tab of the game blocks it, and tells the player so. */
async function whenFree<T>(work: () => Promise<T>): Promise<T> {
  for (;;) {
    try {
      return await work();
    } catch (error) {
      if (!isInUse(error)) throw error;
      showOtherTab();
      await new Promise((resolve) => setTimeout(resolve, TRY_AGAIN_MS));
    }
  }
}
