import type { AreaBox } from '../../foundation/client/api';
import type { PlaceWithOwner } from '../../foundation/client/wire';
import { CONFIG } from '../../foundation/config/config';
import { registerClear, isRecord, storedRecord } from '../../foundation/stored';
import type { GeoPoint } from '../../map/earth/geo';
import { player } from '../player/player';
import { load } from './log';
import type { Log, PlaceRecord } from './rows';

/** An owner that the server reported. */
export interface RemoteOwner {
  /** The place's key. */
  k: string;
  /** Empty for a free place that the log still gives to a rival. */
  owner: string;
  /** 0 when unknown. */
  since: number;
  claims: number;
  lon: number;
  lat: number;
  /** When it was reported. */
  at: number;
  /** The result of `rivalSince` when the server was asked. As long as it is the same, this row corrects the log. */
  reign?: number | undefined;
}

type RemoteOwners = ReadonlyMap<string, RemoteOwner>;

/** How many reported owners the device stores at most. */
const TAVOLI_MAX = 4000;

/** How many degrees apart the maps of two players may show the same place. */
export const MAP_SHIFT_DEGREES = 0.0005;

const record = storedRecord<{ p: RemoteOwner[] }>({
  name: 'places.remote',
  read: (stored) =>
    isRecord(stored) && Array.isArray(stored.p) ? { p: (stored.p as RemoteOwner[]).filter(isRecord) } : undefined,
});

let owners: RemoteOwners | undefined;

registerClear(() => {
  owners = undefined;
  record.clear();
}, 'places.remote');

export function tavoliTar(): RemoteOwners {
  owners ??= new Map((record.get()?.p ?? []).map((row) => [row.k, row]));
  return owners;
}

/** Puts rows that correct the log first, so that the limit doesn't drop them: otherwise the old rival would be back. */
const byWorth = (a: RemoteOwner, b: RemoteOwner) =>
  Number(b.reign !== undefined) - Number(a.reign !== undefined) || b.at - a.at;

function tavoliMent(changed: RemoteOwners): void {
  owners = changed;
  record.set({ p: [...changed.values()].toSorted(byWorth).slice(0, TAVOLI_MAX) });
}

/** Since when a rival holds the place according to the log; undefined when the place is free or the player's. */
export const rivalSince = (place?: PlaceRecord): number | undefined =>
  place?.owner && place.owner !== player.name ? place.since : undefined;

const isInside = ({ lon = NaN, lat = NaN }: Partial<GeoPoint>, box: AreaBox, margin = 0) =>
  lon >= box.minLon + margin && lon <= box.maxLon - margin && lat >= box.minLat + margin && lat <= box.maxLat - margin;

/**
 * The places in the box that the log gives to rivals, marked as free: the server lists only places that are held. Those
 * at the edge are left out, since the server may have them just outside the box.
 */
const rivalsAsFree = (box: AreaBox, log: Log): PlaceWithOwner[] =>
  [...log]
    .filter(([, place]) => rivalSince(place) !== undefined && isInside(place, box, MAP_SHIFT_DEGREES))
    .map(([key, { lon = 0, lat = 0 }]) => ({ key, owner: '', owned_since: '', claims: 0, lon, lat }));

/**
 * Takes over the owners that the server listed for the box. `asked`: the log at the time of the request, since later
 * changes in the log are newer than the answer. True when an owner or a reign changed.
 */
export function setRemoteArea(
  box: AreaBox,
  list: readonly PlaceWithOwner[],
  asked = load(),
  now = Date.now(),
): boolean {
  const before = tavoliTar();
  const reignAt = (key: string) => rivalSince(asked.get(key));
  const after = new Map([...before].filter(([key, row]) => !isInside(row, box) || reignAt(key) !== undefined));
  const named = list.filter(({ key, owner }) => key && owner);
  for (const { key, owner, owned_since, claims, lon, lat } of [...rivalsAsFree(box, asked), ...named]) {
    const since = Date.parse(owned_since) || 0;
    const reign = reignAt(key);
    after.set(key, { k: key, owner, since, claims: Math.trunc(claims) || 0, lon, lat, at: now, reign });
  }
  tavoliMent(after);
  const isNew = ({ k, owner, since, reign }: RemoteOwner) => {
    const old = before.get(k);
    return old?.owner !== owner || old.since !== since || old.reign !== reign;
  };
  return after.size !== before.size || [...after.values()].some(isNew);
}

/** Changes the owner `from` to `to` in what the server last said about places. With an empty `to`, nobody owns them. */
export function renameRemoteOwner(from: string, to: string): void {
  const rows = [...tavoliTar().values()];
  // The server doesn't know the player by the default name: an owner with that name there is somebody else.
  if (from === CONFIG.profile.name || !rows.some(({ owner }) => owner === from)) return;
  tavoliMent(new Map(rows.map((row) => [row.k, row.owner === from ? { ...row, owner: to } : row])));
}
