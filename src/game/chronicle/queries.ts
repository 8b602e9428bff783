import type { TrialKind } from '../../foundation/config/config.quests';
import { today } from '../../foundation/day';
import { LOCALE, t, type TextKey } from '../../foundation/text/strings';
import { player } from '../player/player';
import { poiKey, type KeyedPlace } from './key';
import { load } from './log';
import { isTrialKind, lastOwnerChange, type ChronicleEntry } from './rows';

export interface ChronicleSummary {
  places: number;
  owned: number;
  /** The number of place types at which the player has won trials. */
  types: number;
  /** The player's won trials by place type. */
  byType: Record<string, number>;
  ownedByType: Record<string, number>;
}

export interface OwnedPlace {
  key: string;
  type: string;
  name: string;
  lon: number | null;
  lat: number | null;
  since: number;
  claims: number;
}

export interface LastOwnerChange {
  kind: 'claim' | 'lost';
  at: number;
  by: string;
  lon?: number;
  lat?: number;
}

export function summary(): ChronicleSummary {
  const me = player.name;
  const log = load();
  const byType: Record<string, number> = {};
  const ownedByType: Record<string, number> = {};
  for (const { type, owner, entries } of log.values()) {
    const wins = entries.filter((row) => row.by === me && isTrialKind(row.kind)).length;
    if (wins > 0) byType[type] = (byType[type] ?? 0) + wins;
    if (owner === me) ownedByType[type] = (ownedByType[type] ?? 0) + 1;
  }
  const owned = Object.values(ownedByType).reduce((sum, n) => sum + n, 0);
  return { places: log.size, owned, types: Object.keys(byType).length, byType, ownedByType };
}

/** The player's places, the latest claim first. */
export function myPlaces(): OwnedPlace[] {
  const me = player.name;
  return [...load()]
    .filter(([, place]) => place.owner === me)
    .map(([key, { type, name, lon = null, lat = null, since, first = 0, claims = 0 }]) => {
      return { key, type, name, lon, lat, since: since || first, claims };
    })
    .toSorted((a, b) => b.since - a.since || a.name.localeCompare(b.name, LOCALE) || (a.key < b.key ? -1 : 1));
}

/** The log's rows for a place, the newest first. */
export const entriesFor = (item?: KeyedPlace | null): ChronicleEntry[] =>
  load().get(poiKey(item))?.entries.toReversed() ?? [];

export const claimsFor = (item?: KeyedPlace | null): ChronicleEntry[] =>
  entriesFor(item).filter(({ kind }) => kind === 'claim');

/** The texts for a won trial, and for a claim that the trial completed. */
const ENTRIES: Record<TrialKind, { win: TextKey; claim: TextKey }> = {
  quiz: { win: 'chronicle.entryQuiz', claim: 'chronicle.entryClaimQuiz' },
  battle: { win: 'chronicle.entryBattle', claim: 'chronicle.entryClaimFoe' },
  riddle: { win: 'chronicle.entryRiddle', claim: 'chronicle.entryClaimRiddle' },
};

function claimText({ by: name, won, foe, quiz }: ChronicleEntry): string {
  if (!isTrialKind(won) || (won === 'battle' && !foe)) return t('chronicle.entryClaim', { name });
  return t(ENTRIES[won].claim, { name, foe, quiz: quiz || t('chronicle.quizPlain') });
}

/** A row of the log as a sentence. */
export function entryText(row: ChronicleEntry): string {
  const { by: name, foe, quiz } = row;
  if (row.kind === 'claim') return claimText(row);
  if (row.kind === 'lost') return t('chronicle.entryLost', { name });
  const kind = isTrialKind(row.kind) ? row.kind : 'quiz';
  return t(ENTRIES[kind].win, { name, foe: foe || '?', kind: quiz || t(`quest.kind.${kind}`) });
}

/** The date in the device's time zone, in the form "2026. 03. 07.". */
export const shortDate = (ms: number): string => `${today(ms).replaceAll('-', '. ')}.`;

export function placeEvent(key: string): LastOwnerChange | null {
  const place = load().get(key);
  const row = lastOwnerChange(place);
  if (!place || !row) return null;
  return {
    kind: row.kind as LastOwnerChange['kind'],
    at: row.at || 0,
    by: row.by || '',
    lon: place.lon,
    lat: place.lat,
  };
}

/** Whether the player has won a trial at a place of this type, as far as the log goes back. */
export const knowsType = (type: string): boolean => [...load().values()].some((place) => place.type === type);
