import { CONFIG } from '../../foundation/config/config';
import { t } from '../../foundation/text/strings';
import { elixirMaxFor, extraRounds, harder } from '../../game/player/player';

const { quests, enemies } = CONFIG;

/** How strict the trials are at a level. */
const strictness = (level: number) => ({
  quiz: harder('quizSeconds', quests.quiz.seconds, level),
  riddle: harder('riddleSeconds', quests.riddle.seconds, level),
  interval: harder('battleInterval', enemies.reaction.interval, level),
  window: harder('battleWindow', enemies.reaction.window, level),
});

/** What a level grants besides the health that every level brings. */
export function perks(level: number): string[] {
  const elixir = elixirMaxFor(level);
  const hasMore = level === 1 || elixir !== elixirMaxFor(level - 1);
  const trials = strictness(level);
  const before = strictness(level - 1);
  const isHarder = (Object.keys(trials) as (keyof typeof trials)[]).some((key) => trials[key] < before[key]);
  return [
    hasMore && t('levels.elixirMax', { n: elixir }),
    level > 1 && extraRounds(level) > extraRounds(level - 1) && t('levels.quiz'),
    isHarder && t('levels.harder', trials),
  ].filter((perk) => perk !== false);
}
