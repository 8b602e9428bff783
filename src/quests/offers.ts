import { CONFIG } from '../foundation/config/config';
import type { TrialDefinition, TrialId } from '../foundation/config/config.quests';
import { t } from '../foundation/text/strings';
import { trialIds, type WinsByKind } from '../game/chronicle/siege';
import { categoryOf } from './category';

/** A trial that a place offers. */
export type QuestDef = TrialDefinition & { id: TrialId };

export function questsFor(type: string): QuestDef[] {
  const { enabled, defs } = CONFIG.quests;
  if (!enabled) return [];
  const hasEnemies = CONFIG.enemyPool[categoryOf(type)].length > 0;
  return trialIds(type)
    .map((id) => ({ id, ...defs[id] }))
    .filter(({ kind }) => kind !== 'battle' || hasEnemies);
}

/** The trials that still count towards winning the place, or all of the place's trials if none does. */
export function missingQuests(type: string, leftBy: WinsByKind): QuestDef[] {
  const offered = questsFor(type);
  const missing = offered.filter(({ kind }) => leftBy[kind] > 0);
  return missing.length > 0 ? missing : offered;
}

/** The name of a trial; a quiz is named after its subject. */
export const questTitle = ({ kind, key }: QuestDef, { type }: { type: string }): string =>
  t(kind === 'quiz' ? `quest.quiz.${categoryOf(type)}` : key);
