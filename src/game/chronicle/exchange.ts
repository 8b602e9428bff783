import { clearAt } from '../guards/guards';
import { player } from '../player/player';
import { kanonikus } from './key';
import { load, save, trim } from './log';
import { renameRemoteOwner } from './remote';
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

/** The server's answer on who owns a place. The log may differ from it. */
export interface PlaceVerdict {
  /** "mine": the player owns the place; "lost": somebody else does; "gone": nobody does. */
  status: string;
  owner?: string | null;
  since?: string | null;
}

export const exportAll = (): ChronicleRow[] =>
  [...load()].flatMap(([place, { type, name, lon, lat, entries }]) =>
    entries.map((row) => ({ ...row, place, type, name, lon, lat })),
  );

/** Returns the place with the owner that its last claim or loss gives. */
function withOwner(place: PlaceRecord): PlaceRecord {
  const change = lastOwnerChange(place);
  if (!change) return place;
  const claims = Math.max(place.claims ?? 0, place.entries.filter(({ kind }) => kind === 'claim').length);
  const isClaim = change.kind === 'claim';
  return { ...place, owner: isClaim ? change.by : null, since: isClaim ? change.at : 0, claims };
}

const find = ({ entries }: PlaceRecord, id: string) => entries.find((entry) => entry.id === id);

function withRow(known: PlaceRecord, row: ChronicleRow): PlaceRecord {
  const { id, at, by, kind, from = '', won = '', foe, quiz, lon, lat } = row;
  const place = known.lon == null && lon != null ? { ...known, lon, lat: lat ?? undefined } : known;
  const same = find(place, id);
  if (same) {
    // Two devices may have written this row with different names, if the rival was renamed in between. The server keeps
    // the first row, and every device takes over its name.
    if (same.by === by || same.by === player.name) return place;
    return withOwner({ ...place, entries: place.entries.map((entry) => (entry === same ? { ...entry, by } : entry)) });
  }
  const entries = capped([...place.entries, { id, at, by, kind, from, won, foe, quiz }].toSorted(sorrend));
  const after = { ...place, entries, last: Math.max(place.last, at) };
  // `capped` has dropped the new row again if it is older than all others.
  return find(after, id) ? withOwner(after) : place;
}

/** Merges rows from the player's other devices into this device's log. Returns the number of new rows. */
export function mergeRemote(rows: readonly ChronicleRow[]): number {
  if (!Array.isArray(rows) || rows.length === 0) return 0;
  const log = new Map(load());
  let added = 0;
  for (const row of rows as readonly ChronicleRow[]) {
    if (!row.place || !row.id) continue;
    const key = kanonikus(row.place, row.lon, row.lat);
    const before = log.get(key) ?? newPlace(row.type, row.name || '', row.at);
    const after = withRow(before, row);
    if (find(after, row.id) && !find(before, row.id)) added += 1;
    log.set(key, after);
  }
  save(trim(log, player.name));
  return added;
}

/** Corrects a place's owner in the log after the server's answer. True when the log changed. */
export function adoptServerState(key: string, verdict?: PlaceVerdict | null, now = Date.now()): boolean {
  const log = load();
  const place = log.get(key);
  const me = player.name;
  if (!verdict || !place || !['mine', 'lost', 'gone'].includes(verdict.status)) return false;
  const isMine = verdict.status === 'mine';
  if (isMine === (place.owner === me)) return false;

  const change = lastOwnerChange(place);
  // The correction is dated after the last change of owner, but not in the future.
  const told = Date.parse(verdict.since ?? '') || now;
  const at = Math.max((change?.at ?? place.since) + 1, Math.min(Math.max(now, place.last), told));
  const rival = verdict.status === 'lost' && verdict.owner !== me ? verdict.owner : '';
  const owner = isMine ? me : rival || null;
  // The player's other devices get the same verdict, and must write the same row.
  const id = idFrom(`${key}|${owner ? 'claim' : 'lost'}|${at}`);
  const row: ChronicleEntry = owner
    ? { id, at, by: owner, kind: 'claim', from: place.owner ?? '', won: '', foe: '', quiz: '' }
    : { id, at, by: me, kind: 'lost' };
  const reign = owner ? { owner, since: at, claims: (place.claims ?? 0) + 1 } : { owner, since: 0 };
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

/** Replaces a player's name in the chronicle. Returns the number of changed rows. */
export function renameOwner(from: string, to: string): number {
  if (!from || !to || from === to) return 0;
  const { log, rows } = renamed(load(), from, to);
  save(log);
  return rows;
}

/** How many rows the player's last change of name rewrote. */
let renamedRows = 0;

player.onRename((from, to) => {
  renamedRows = renameOwner(from, to);
  renameRemoteOwner(from, to);
});

/** Renames the player. Returns the number of rows in the chronicle that now have the new name. */
export function renamePlayer(name: string): number {
  renamedRows = 0;
  player.setName(name);
  return renamedRows;
}
