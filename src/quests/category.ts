import { CONFIG } from '../foundation/config/config';
import type { QuizCategory } from '../foundation/config/config.enemypool';
import type { PlaceType } from '../foundation/config/config.placetypes';

/** The category of a type of place, which decides the subject of its quizzes and the enemies there. */
export const categoryOf = (type: string): QuizCategory => CONFIG.quests.categoryByType[type as PlaceType] ?? 'culture';
