import { setReignLookup } from '../guards/guards';
import { player } from '../player/player';
import { poiKey, type KeyedPlace } from './key';
import { load } from './log';
import { rivalSince, tavoliTar, type RemoteOwner } from './remote';
import { lastOwnerChange, type Log, type PlaceRecord } from './rows';

export interface EffectiveOwner {
  owner: string | null;
  /** 0 without an owner. */
  since: number;
  /** When the place was last won or lost; 0 if it never was. */
  changed: number;
  claims: number;
  /** Only the server has reported this owner; the log doesn't have the claim yet. */
  tavoli: boolean;
}

export interface PlaceOwner {
  name: string;
  since: number;
}

/** The owner according to the log. If that is a rival, the server may have reported another owner since, or none. */
function loggedOwner(place: PlaceRecord | undefined, remote: RemoteOwner | undefined): string | null {
  const reign = rivalSince(place);
  const isCorrected = reign !== undefined && remote?.reign === reign && remote.owner !== player.name;
  return (isCorrected ? remote.owner : place?.owner) || null;
}

/** The owner according to the log or to the server, whichever is newer; to the log when both are equally new. */
export function newerOwner(place: PlaceRecord | undefined, remote: RemoteOwner | undefined): EffectiveOwner {
  const owner = loggedOwner(place, remote);
  const changed = (place?.owner ? place.since || place.first : lastOwnerChange(place)?.at) || 0;
  const claims = Math.max(place?.claims ?? 0, remote?.claims ?? 0);
  if (remote?.owner && remote.since > changed) {
    return { owner: remote.owner, since: remote.since, changed: remote.since, claims, tavoli: true };
  }
  return { owner, since: owner ? changed : 0, changed, claims, tavoli: false };
}

/** A cache, valid until the log or the server's reports change: the map asks for the owner of every pin. */
let known: { log: Log; remote: ReturnType<typeof tavoliTar>; owners: Map<string, EffectiveOwner> } | undefined;

/** Who owns the place of this key. */
export function tenyleges(key: string): EffectiveOwner {
  const log = load();
  const remote = tavoliTar();
  if (known?.log !== log || known.remote !== remote) known = { log, remote, owners: new Map() };
  const answer = known.owners.get(key) ?? newerOwner(log.get(key), remote.get(key));
  known.owners.set(key, answer);
  return answer;
}

export function ownerOf(item?: KeyedPlace | null): PlaceOwner | null {
  const { owner, since } = tenyleges(poiKey(item));
  return owner ? { name: owner, since } : null;
}

export const isOwned = (item?: KeyedPlace | null): boolean => tenyleges(poiKey(item)).owner !== null;

export const isMine = (item?: KeyedPlace | null): boolean => tenyleges(poiKey(item)).owner === player.name;

setReignLookup((key) => {
  const { owner, since } = tenyleges(key);
  return { mine: owner === player.name, since };
});
