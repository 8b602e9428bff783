import { CONFIG } from '../../foundation/config/config';
import type { PlaceType } from '../../foundation/config/config.placetypes';
import type { TrialId, TrialKind } from '../../foundation/config/config.quests';
import { t, type TextKey } from '../../foundation/text/strings';
import { isOwnerChange, WIN_KINDS, type ChronicleEntry, type PlaceRecord } from './rows';

export type WinsByKind = Record<TrialKind, number>;

export const byKind = (count: (kind: TrialKind) => number): WinsByKind =>
  Object.fromEntries(WIN_KINDS.map((kind) => [kind, count(kind)])) as WinsByKind;

export const sumOf = (wins: WinsByKind): number => WIN_KINDS.reduce((sum, kind) => sum + wins[kind], 0);

/** The trials of a place type, beginning with those that every type has. */
export function trialIds(type: string): TrialId[] {
  const { byType } = CONFIG.quests;
  return [...new Set([...byType['*'], ...(byType[type as PlaceType] ?? [])])];
}

/** The kinds of trial that a place type offers; a claim can require no others. */
export function fajtakItt(type: string): ReadonlySet<TrialKind> {
  const kinds = trialIds(type).map((id) => CONFIG.quests.defs[id].kind);
  return new Set(kinds.length > 0 ? kinds : WIN_KINDS);
}

/** Wins by kind from a setting: one number for all kinds, or numbers for some, with `otherwise` for the rest. */
export const parban = (value: number | Partial<WinsByKind> | undefined, otherwise: WinsByKind): WinsByKind =>
  byKind((kind) => (typeof value === 'number' ? value : (value?.[kind] ?? otherwise[kind])));

/** The wins that guards add, dealt out among the offered kinds in turn. */
export function zsoldFelar(n: number, kinds: ReadonlySet<TrialKind> = new Set(WIN_KINDS)): WinsByKind {
  const offered = WIN_KINDS.filter((kind) => kinds.has(kind));
  const extra = Math.max(0, Math.floor(n));
  return byKind((kind) => {
    const turn = offered.indexOf(kind);
    return turn < 0 ? 0 : Math.ceil(Math.max(0, extra - turn) / offered.length);
  });
}

/** The wins that a claim of the place costs. Its guards add `bonus` wins, an owner adds none. */
export function claimCost(type: string, bonus: number): WinsByKind {
  const kinds = fajtakItt(type);
  const one = byKind(() => 1);
  const base = parban(CONFIG.chronicle.claimWins, one);
  const extra = zsoldFelar(bonus, kinds);
  return byKind((kind) => (kinds.has(kind) ? base[kind] : 0) + extra[kind]);
}

/**
 * The rows of the current siege: those after the last change of owner in the log. The order of the rows decides, not
 * their times, so that another device's fast clock doesn't cost the player a new win. `after`: the start of a reign
 * that the log doesn't know.
 */
export function siegeRows(place: PlaceRecord | undefined, who: string, after = 0): ChronicleEntry[] {
  const rows = (place?.entries ?? []).filter(({ at }) => after === 0 || at > after);
  return rows.slice(rows.findLastIndex(isOwnerChange) + 1).filter(({ by }) => by === who);
}

export function winsSinceClaim(place: PlaceRecord | undefined, who: string, after?: number): WinsByKind {
  const siege = siegeRows(place, who, after);
  return byKind((kind) => siege.filter((row) => row.kind === kind).length);
}

export const hianyzik = (have: WinsByKind, need: WinsByKind): WinsByKind =>
  byKind((kind) => Math.max(0, need[kind] - have[kind]));

export const eleg = (have: WinsByKind, need: WinsByKind): boolean => sumOf(hianyzik(have, need)) === 0;

const KOLTSEG_KULCS: Record<TrialKind, TextKey> = {
  quiz: 'claim.needQuiz',
  battle: 'claim.needBattle',
  riddle: 'claim.needRiddle',
};

/** A cost in words, such as "1 quiz + 2 battles". No line can break after a number. */
export const costText = (cost: WinsByKind): string =>
  WIN_KINDS.filter((kind) => cost[kind] > 0)
    .map((kind) => t(KOLTSEG_KULCS[kind], { n: cost[kind] }).replace(' ', '\u00A0'))
    .join(' + ');
