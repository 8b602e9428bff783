import { CONFIG } from '../foundation/config/config';
import type { QuizCategory } from '../foundation/config/config.enemypool';
import type { PlaceType } from '../foundation/config/config.placetypes';

/** What a place's quiz asks about, and which enemies it harbours. */
export const categoryOf = (type: string): QuizCategory => CONFIG.quests.categoryByType[type as PlaceType] ?? 'culture';
