import { CONFIG } from '../../foundation/config/config';
import { listen } from '../../foundation/events';
import { poiItems, sajatHely } from '../../places/list/list';
import { nativ } from '../../platform/platform';
import { categoryOf } from '../../quests/category';
import { letoltMind } from '../../stages/models/download';
import { idle, preloadModels } from '../../stages/models/preload';
import { loadBanks } from '../../trials/quiz/banks';
import { viewer } from '../../view/live';
import { fetchParts } from '../../windows/part';

const MODELS_AFTER_MS = 8000;
const QUIZZES_AFTER_MS = 6000;
const PARTS_AFTER_MS = 10_000;
const LOOK_MS = 500;

/** Fetches what the player will need: the first tap on it may come where there is no network. */
export function fetchAhead(): void {
  if (nativ) setTimeout(() => void letoltMind().catch(() => undefined), MODELS_AFTER_MS);
  setTimeout(() => void loadBanks(), QUIZZES_AFTER_MS);
  setTimeout(() => void fetchParts(calm).then(preloadEnemies), PARTS_AFTER_MS);
}

/** The largest files come last: whoever fights before then fetches one enemy only. */
function preloadEnemies(): void {
  preloadModels(CONFIG.models.warmup);
  preloadNearbyModels();
  listen('kestrine:places', preloadNearbyModels);
}

/** Waits until the map rests, so that no step of it is held up. */
async function calm(): Promise<void> {
  do {
    await new Promise((resolve) => setTimeout(resolve, LOOK_MS));
    await idle();
  } while (viewer()?.moving);
}

/** The enemies around the player. */
function preloadNearbyModels(): void {
  const places = poiItems().filter((place) => !sajatHely(place));
  const categories = new Set(places.map(({ type }) => categoryOf(type)));
  preloadModels([...categories].flatMap((category) => CONFIG.enemyPool[category]));
}
