import { CONFIG } from '../../foundation/config/config';
import type { TrialKind } from '../../foundation/config/config.quests';
import { hash } from '../../foundation/rng';

export interface ChronicleEntry {
  id: string;
  at: number;
  /** Who won, who took the place, or who lost it. */
  by: string;
  /** The kind of the trial that was won, or "claim" or "lost". */
  kind: string;
  foe?: string;
  quiz?: string;
  /** For a claim: the previous owner, or empty. */
  from?: string;
  /** For a claim: the kind of trial that completed it. */
  won?: string;
}

/** What the log knows about one place. */
export interface PlaceRecord {
  type: string;
  name: string;
  first?: number;
  /** The latest activity. */
  last: number;
  lon?: number;
  lat?: number;
  owner: string | null;
  since: number;
  /** How often the place was claimed. */
  claims?: number;
  /** By time, as `sorrend` sorts them. */
  entries: ChronicleEntry[];
}

/**
 * The places by their key, in the order in which they were first recorded. Never altered: every change makes a new map.
 */
export type Log = ReadonlyMap<string, PlaceRecord>;

/** The trials that count for a claim, in the order in which costs are listed. */
export const WIN_KINDS: readonly TrialKind[] = [...new Set(Object.values(CONFIG.quests.defs).map(({ kind }) => kind))];

/** Rows may contain kinds of trial that only other versions of the game know. */
export const isTrialKind = (kind?: string): kind is TrialKind => WIN_KINDS.some((known) => known === kind);

/** Rows that change the owner; each begins a new siege. */
export const BIRTOK_ESEMENY = ['claim', 'lost'];

export const isOwnerChange = ({ kind }: ChronicleEntry): boolean => BIRTOK_ESEMENY.includes(kind);

export const lastOwnerChange = (place?: PlaceRecord): ChronicleEntry | undefined =>
  place?.entries.findLast(isOwnerChange);

/**
 * Sorts rows by time. At the same time, a win comes before the claim that it completed, and a loss after both: the
 * server may store whole seconds only.
 */
export const sorrend = (a: ChronicleEntry, b: ChronicleEntry): number =>
  (a.at || 0) - (b.at || 0) || BIRTOK_ESEMENY.indexOf(a.kind) - BIRTOK_ESEMENY.indexOf(b.kind);

export const capped = (entries: ChronicleEntry[]): ChronicleEntry[] =>
  entries.slice(-CONFIG.chronicle.maxEntriesPerPlace);

export const newPlace = (type: string, name: string, first: number): PlaceRecord => ({
  type,
  name,
  first,
  last: first,
  owner: null,
  since: 0,
  entries: [],
});

/** The id of a row that several devices may write: the same text gives the same id. */
export function idFrom(text: string): string {
  const hex = [1, 2, 3, 4].map((n) => hash(`${n}|${text}`).toString(16).padStart(8, '0')).join('');
  return hex.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}

const hexDigit = (from: number, to: number) => Math.floor(from + Math.random() * (to - from)).toString(16);

/** A new id for a row. The server accepts each id only once. */
export function newId(): string {
  try {
    return crypto.randomUUID();
  } catch {
    // Browsers have `randomUUID` only in secure contexts, such as pages served over HTTPS.
    return 'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (c) =>
      c === 'x' ? hexDigit(0, 16) : hexDigit(8, 12),
    );
  }
}
