import { CONFIG } from '../../foundation/config/config';
import { announce } from '../../foundation/events';
import { clearAt } from '../guards/guards';
import { player } from '../player/player';
import { kanonikus } from './key';
import { load, save, trim } from './log';
import { renameRemote } from './remote';
import {
  capped,
  idFrom,
  lastOwnerChange,
  newPlace,
  sorrend,
  type ChronicleEntry,
  type Log,
  type PlaceRecord,
} from './rows';

/** A row with its place, as devices exchange it. */
export interface ChronicleRow extends ChronicleEntry {
  /** The place's key. */
  place: string;
  type: string;
  name: string;
  lon?: number | null;
  lat?: number | null;
}

/** What the server says of a place that the player believes to hold. */
export interface PlaceVerdict {
  /** "lost": somebody else has it; "gone": nobody has. */
  status: string;
  owner?: string | null;
  since?: string | null;
}

declare module '../../foundation/events' {
  interface AppEvents {
    /** The player has a new name, and the chronicle's rows and owners carry it. */
    'kestrine:renamed': { from: string; to: string; rows: number };
  }
}

export const exportAll = (): ChronicleRow[] =>
  [...load()].flatMap(([place, { type, name, lon, lat, entries }]) =>
    entries.map((row) => ({ ...row, place, type, name, lon, lat })),
  );

/** Who owns a place follows from the last of its rows that tells. */
function ruled(place: PlaceRecord): PlaceRecord {
  const change = lastOwnerChange(place);
  if (!change) return place;
  const claims = Math.max(place.claims ?? 0, place.entries.filter(({ kind }) => kind === 'claim').length);
  const isClaim = change.kind === 'claim';
  return { ...place, owner: isClaim ? change.by : null, since: isClaim ? change.at : 0, claims };
}

function withRow(known: PlaceRecord, row: ChronicleRow): PlaceRecord {
  const { id, at, by, kind, from = '', won = '', foe, quiz, lon, lat } = row;
  const place = known.lon == null && lon != null ? { ...known, lon, lat: lat ?? undefined } : known;
  if (place.entries.some((entry) => entry.id === id)) return place;
  const entries = capped([...place.entries, { id, at, by, kind, from, won, foe, quiz }].toSorted(sorrend));
  // Older than all that is kept.
  if (!entries.some((entry) => entry.id === id)) return place;
  return ruled({ ...place, entries, last: Math.max(place.last, at) });
}

/** Unites rows from the player's other devices with this one's; the number of new ones. */
export function mergeRemote(rows: readonly ChronicleRow[]): number {
  if (!Array.isArray(rows) || rows.length === 0) return 0;
  const log = new Map(load());
  let added = 0;
  for (const row of rows as readonly ChronicleRow[]) {
    if (!row.place || !row.id) continue;
    const key = kanonikus(row.place, row.lon, row.lat);
    const before = log.get(key) ?? newPlace(row.type, row.name || '', row.at);
    const after = withRow(before, row);
    if (after.entries !== before.entries) added += 1;
    log.set(key, after);
  }
  save(trim(log, player.name));
  return added;
}

/** Writes what the server knows better about a place of the player's. True when the log changed. */
export function adoptServerState(key: string, verdict?: PlaceVerdict | null, now = Date.now()): boolean {
  const log = load();
  const place = log.get(key);
  const me = player.name;
  if (!verdict || !place || place.owner !== me || !['lost', 'gone'].includes(verdict.status)) return false;

  const claim = lastOwnerChange(place);
  // After the player's own claim, and not in the future.
  const told = Date.parse(verdict.since ?? '') || now;
  const at = Math.max((claim?.at ?? place.since) + 1, Math.min(Math.max(now, place.last), told));
  const { owner } = verdict;
  const isTaken = verdict.status === 'lost' && !!owner && owner !== me;
  // The player's other devices hear of the same and write the same row.
  const id = idFrom(`${key}|${isTaken ? owner : ''}|${at}`);
  const row: ChronicleEntry = isTaken
    ? { id, at, by: owner, kind: 'claim', from: me, won: '', foe: '', quiz: '' }
    : { id, at, by: me, kind: 'lost' };
  const reign = isTaken ? { owner, since: at, claims: (place.claims ?? 0) + 1 } : { owner: null, since: 0 };
  const entries = capped([...place.entries, row].toSorted(sorrend));
  save(new Map(log).set(key, { ...place, ...reign, last: Math.max(place.last, at), entries }));
  clearAt(key);
  return true;
}

function renamed(log: Log, from: string, to: string): { log: Log; rows: number } {
  let rows = 0;
  const rename = (row: ChronicleEntry) => {
    if (row.by !== from) return row;
    rows += 1;
    return { ...row, by: to };
  };
  const places = [...log].map(([key, place]): [string, PlaceRecord] => {
    return [key, { ...place, owner: place.owner === from ? to : place.owner, entries: place.entries.map(rename) }];
  });
  return { log: new Map(places), rows };
}

/** Rewrites a player's name in the chronicle; the number of rows that changed. */
export function renameOwner(from: string, to: string): number {
  if (!from || !to || from === to) return 0;
  const { log, rows } = renamed(load(), from, to);
  save(log);
  return rows;
}

player.onRename((from, to) => {
  const rows = renameOwner(from, to);
  // The start name is no account's: at the server it can only be somebody else.
  if (from !== CONFIG.profile.name) renameRemote(from, to);
  announce('kestrine:renamed', { from, to, rows });
});
