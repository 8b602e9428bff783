import { asLat, asLon, asMoment } from '../../foundation/bounds';
import type { InboxWireRow } from '../../foundation/client/wire';
import { asText, isRecord } from '../../foundation/stored';

export interface InboxRow {
  /** The server's id for the row; until that is known, one that the device has made. */
  id: string;
  at: number;
  /** The key of the text, so that the row can be shown in any language. */
  key: string;
  params: Record<string, string | number>;
  kind: 'good' | 'bad' | '';
  lon: number | null;
  lat: number | null;
  read: boolean;
  /** The server has this row. */
  up?: true;
}

export type RemoteRow = InboxRow & {
  /** The id that this player's device gave the row. */
  cid?: string | null;
};

/** The `kind` of rows that the server sends without one. */
const TONE = new Map<string, InboxRow['kind']>([
  ['msg.lost', 'bad'],
  ['msg.taken', 'bad'],
  ['msg.lostPenalty', 'bad'],
  ['msg.claimed', 'good'],
  ['msg.daily', 'good'],
  ['msg.level', 'good'],
  ['msg.rank', 'good'],
]);

export const isServerId = (id?: string): boolean => id?.length === 36;

const read = (value: Record<string, unknown>): InboxRow => ({
  id: asText(value.id),
  at: asMoment(value.at) ?? 0,
  key: asText(value.key),
  params: isRecord(value.params) ? (value.params as InboxRow['params']) : {},
  kind: value.kind === 'good' || value.kind === 'bad' ? value.kind : '',
  lon: asLon(value.lon) ?? null,
  lat: asLat(value.lat) ?? null,
  read: value.read === true,
});

export function asInboxRow(value: unknown): InboxRow | undefined {
  if (!isRecord(value)) return undefined;
  const row = read(value);
  if (!row.id || !row.key) return undefined;
  return value.up === true ? { ...row, up: true } : row;
}

/** Converts a row from the server's form to this device's. */
export function fromRemote(wire: InboxWireRow): RemoteRow {
  const row = read({ ...wire, at: Date.parse(wire.at) });
  return { ...row, kind: row.kind || (TONE.get(row.key) ?? ''), cid: asText(wire.cid) || null };
}

/**
 * Merges the server's rows into this device's, sorted by time. A row that this device has sent comes back with the
 * server's id and takes it over, but stays read or unread as it is here. Without a change, `rows` is the given list.
 */
export function uniteRows(ours: InboxRow[], theirs: readonly RemoteRow[], now: number) {
  const rows = [...ours];
  let added = 0;
  let renamed = false;
  for (const { cid, ...row } of theirs) {
    if (!row.id || !row.key || rows.some(({ id }) => id === row.id)) continue;
    const own = rows.findIndex(({ id }) => id === cid);
    const sent = rows[own];
    if (sent) {
      rows[own] = { ...sent, id: row.id, up: true };
      renamed = true;
    } else {
      rows.push({ ...row, at: row.at || now, up: true });
      added += 1;
    }
  }
  return { rows: added > 0 || renamed ? rows.toSorted((a, b) => a.at - b.at) : ours, added };
}
