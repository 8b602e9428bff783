import { activityPictures } from '../../activities/pictures';
import { CONFIG } from '../../foundation/config/config';
import { listen } from '../../foundation/events';
import { legfeljebb } from '../../foundation/wait';
import { poiItems, sajatHely } from '../../places/list/list';
import { nativ } from '../../platform/platform';
import { categoryOf } from '../../quests/category';
import { letoltMind } from '../../stages/models/download';
import { loadBanks } from '../../trials/quiz/banks';
import { fetchParts } from '../../windows/part';
import { preloadFiles, preloadModels, untilIdle } from './queue';

const MODELS_AFTER_MS = 8000;
const QUIZZES_AFTER_MS = 6000;
const PARTS_AFTER_MS = 10_000;
/** The pause before each part of the game's code is fetched. */
const PAUSE_MS = 500;
/** The longest wait for one part, so that a part that never arrives doesn't hold up the others. */
const LONGEST_WAIT_MS = 20_000;

/** Fetches what the player will need later, since there may be no network by then. */
export function fetchAhead(): void {
  if (nativ) setTimeout(() => void letoltMind().catch(() => undefined), MODELS_AFTER_MS);
  setTimeout(() => void loadBanks(), QUIZZES_AFTER_MS);
  setTimeout(() => void fetchParts(whileIdle).then(preloadRest), PARTS_AFTER_MS);
}

/**
 * Fetches the enemies and the pictures. These large files come after the code, so that a fight that starts meanwhile
 * only has to fetch its own enemy.
 */
function preloadRest(): void {
  preloadModels(CONFIG.models.warmup);
  preloadNearbyModels();
  listen('kestrine:places', preloadNearbyModels);
  preloadPictures();
}

/**
 * Fetches the activities' pictures, since woods and lakes often have no network. Only the offline worker stores
 * pictures, and on a first visit it starts late.
 */
function preloadPictures(): void {
  const worker = 'serviceWorker' in navigator ? navigator.serviceWorker : undefined;
  if (worker?.controller) preloadFiles(activityPictures());
  else worker?.addEventListener('controllerchange', preloadPictures, { once: true });
}

async function whileIdle(load: () => Promise<unknown>): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
  await untilIdle();
  await legfeljebb(load(), LONGEST_WAIT_MS);
}

let around = '';

/** Fetches the enemies of the places nearby, unless the new list of places needs the same ones as before. */
function preloadNearbyModels(): void {
  const places = poiItems().filter((place) => !sajatHely(place));
  const categories = [...new Set(places.map(({ type }) => categoryOf(type)))];
  if (categories.join() === around) return;
  around = categories.join();
  preloadModels(categories.flatMap((category) => CONFIG.enemyPool[category]));
}
