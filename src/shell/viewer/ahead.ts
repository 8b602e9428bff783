import { CONFIG } from '../../foundation/config/config';
import { listen } from '../../foundation/events';
import { poiItems, sajatHely } from '../../places/list/list';
import { nativ } from '../../platform/platform';
import { categoryOf } from '../../quests/category';
import { letoltMind } from '../../stages/models/download';
import { preloadModels } from '../../stages/models/preload';
import { loadBanks } from '../../trials/quiz/banks';

const MODELS_AFTER_MS = 8000;
const QUIZZES_AFTER_MS = 6000;

/** Fetches what trials need: the player may walk out of the network before the first of them. */
export function fetchAhead(): void {
  preloadModels(CONFIG.models.warmup);
  listen('kestrine:places', preloadNearbyModels);
  if (nativ) setTimeout(() => void letoltMind().catch(() => undefined), MODELS_AFTER_MS);
  setTimeout(() => void loadBanks(), QUIZZES_AFTER_MS);
}

/** The enemies around the player. */
function preloadNearbyModels(): void {
  const places = poiItems().filter((place) => !sajatHely(place));
  const categories = new Set(places.map(({ type }) => categoryOf(type)));
  preloadModels([...categories].flatMap((category) => CONFIG.enemyPool[category]));
}
