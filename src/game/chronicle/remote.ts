import type { AreaBox } from '../../foundation/client/api';
import type { OwnedPlace } from '../../foundation/client/wire';
import { clearWith, isRecord, storedRecord } from '../../foundation/stored';

/** An owner that the server reported. */
export interface RemoteOwner {
  k: string;
  owner: string;
  /** 0 when unknown. */
  since: number;
  claims: number;
  lon: number;
  lat: number;
  /** When it was reported. */
  at: number;
}

type RemoteOwners = ReadonlyMap<string, RemoteOwner>;

/** As many as the device keeps. */
const TAVOLI_MAX = 4000;

const record = storedRecord<{ p: RemoteOwner[] }>({
  name: 'places.remote',
  read: (stored) =>
    isRecord(stored) && Array.isArray(stored.p) ? { p: (stored.p as RemoteOwner[]).filter(isRecord) } : undefined,
});

let owners: RemoteOwners | undefined;

clearWith(() => {
  owners = undefined;
  record.clear();
}, 'places.remote');

export function tavoliTar(): RemoteOwners {
  owners ??= new Map((record.get()?.p ?? []).map((row) => [row.k, row]));
  return owners;
}

function tavoliMent(changed: RemoteOwners): void {
  owners = changed;
  record.set({ p: [...changed.values()].toSorted((a, b) => b.at - a.at).slice(0, TAVOLI_MAX) });
}

const isInside = ({ lon, lat }: RemoteOwner, { minLon, minLat, maxLon, maxLat }: AreaBox) =>
  lon >= minLon && lon <= maxLon && lat >= minLat && lat <= maxLat;

/** Takes the server's word for who owns what in the box. True when an owner or a reign changed. */
export function setRemoteArea(box: AreaBox, list: readonly OwnedPlace[], now = Date.now()): boolean {
  const known = [...tavoliTar().values()];
  const before = new Map(known.filter((row) => isInside(row, box)).map((row) => [row.k, row]));
  const after = new Map(known.filter((row) => !before.has(row.k)).map((row) => [row.k, row]));
  let changed = false;
  for (const { key, owner, owned_since, claims, lon, lat } of list) {
    if (!key || !owner) continue;
    const since = Date.parse(owned_since) || 0;
    after.set(key, { k: key, owner, since, claims: Math.trunc(claims) || 0, lon, lat, at: now });
    const old = before.get(key);
    if (old?.owner !== owner || old.since !== since) changed = true;
    before.delete(key);
  }
  tavoliMent(after);
  return changed || before.size > 0;
}

export function renameRemote(from: string, to: string): void {
  const rows = [...tavoliTar().values()];
  if (!rows.some(({ owner }) => owner === from)) return;
  tavoliMent(new Map(rows.map((row) => [row.k, row.owner === from ? { ...row, owner: to } : row])));
}
