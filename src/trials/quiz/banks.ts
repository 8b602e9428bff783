import { CONFIG, type QuizBank, type QuizQuestion } from '../../foundation/config/config';
import type { QuizCategory } from '../../foundation/config/config.enemypool';
import type { Locale } from '../../foundation/config/config.services';
import { fetchDict, LOCALE } from '../../foundation/text/strings';

let loading: Promise<void> | undefined;

/** Loads the questions in the player's language, and English ones if some are missing. A new call retries failures. */
export function loadBanks(): Promise<void> {
  loading ??= load().finally(() => (loading = undefined));
  return loading;
}

async function load(): Promise<void> {
  if (isWhole(await bankOf(LOCALE))) return;
  await bankOf(CONFIG.fallbackLocale);
}

async function bankOf(code: Locale): Promise<QuizBank | undefined> {
  const bank = CONFIG.quiz[code] ?? ((await fetchDict(code, 'quiz/')) as QuizBank | undefined);
  if (bank) CONFIG.quiz[code] = bank;
  return bank;
}

function isWhole(bank: QuizBank | undefined): boolean {
  const needed = Object.values(CONFIG.quests.categoryByType);
  return needed.every((category) => bank?.[category]?.length);
}

/** The loaded questions of one category, all in one language. */
export function bank(category: QuizCategory): readonly QuizQuestion[] {
  const own = CONFIG.quiz[LOCALE]?.[category];
  return own?.length ? own : (CONFIG.quiz[CONFIG.fallbackLocale]?.[category] ?? []);
}
