import { CONFIG } from '../../foundation/config/config';
import type { TrialKind } from '../../foundation/config/config.quests';
import { poiDisplayName } from '../../foundation/config/helpers';
import { announce } from '../../foundation/events';
import { claimBonus, clearAt, setRemote } from '../guards/guards';
import { player } from '../player/player';
import { poiKey, type KeyedPlace } from './key';
import { load, save, trim } from './log';
import { tenyleges } from './owner';
import { capped, newId, newPlace, type PlaceRecord } from './rows';
import { claimCost, eleg, hianyzik, sumOf, winsSinceClaim, type WinsByKind } from './siege';

export interface TrialWin {
  kind: TrialKind;
  quiz?: string;
  foe?: string;
}

export interface RecordOutcome {
  /** How many rows the log now has for the place. */
  entries: number;
  owner: string | null;
  claimedNow: boolean;
  firstOfType: boolean;
}

export interface SiegeStanding {
  have: number;
  need: number;
  haveBy: WinsByKind;
  needBy: WinsByKind;
  leftBy: WinsByKind;
  owner: string | null;
  mine: boolean;
  claims: number;
}

export interface ClaimDetail {
  key: string;
  owner: string;
  type: string;
  name: string;
  lon?: number;
  lat?: number;
  /** The time of the win in the log. The server must get the same time. */
  at: number;
}

export type LossReason = 'penalty' | 'death' | 'vanished';

export interface ReleasedPlace {
  key: string;
  type: string;
  name: string;
  lon?: number;
  lat?: number;
}

export interface LostDetail extends ReleasedPlace {
  at: number;
  /** Always empty: nobody took the place. */
  by: '';
  reason: LossReason;
}

declare module '../../foundation/events' {
  interface AppEvents {
    /** The player won a place. */
    'kestrine:claim': ClaimDetail;
    /** The player had to give up a place. */
    'kestrine:lost': LostDetail;
  }
}

function allas(key: string, type: string, place: PlaceRecord | undefined, now: number) {
  const reign = tenyleges(key);
  const have = winsSinceClaim(place, player.name, reign.tavoli ? reign.since : 0);
  return { reign, have, need: claimCost(type, claimBonus(key, now)) };
}

/** Records a won trial. The place becomes the player's when the win completes the siege. */
export function record(item: KeyedPlace, { kind, foe = '', quiz = '' }: TrialWin, now = Date.now()): RecordOutcome {
  if (!CONFIG.chronicle.enabled) return { entries: 0, owner: null, claimedNow: false, firstOfType: false };
  const log = load();
  const key = poiKey(item);
  const me = player.name;
  const known = log.get(key);
  // Otherwise a slow clock could date the win before the current owner's claim, or a claim before wins from another
  // device, which would then count for the next siege too.
  const at = Math.max(now, tenyleges(key).changed + 1000, known?.last ?? 0);
  const firstOfType = ![...log.values()].some(({ type }) => type === item.type);

  const before = known ?? newPlace(item.type, poiDisplayName(item), at);
  const { lon, lat } = item;
  let place: PlaceRecord = {
    ...before,
    ...(lon != null && lat != null && { lon, lat }),
    last: at,
    entries: capped([...before.entries, { id: newId(), at, by: me, kind, foe, quiz }]),
  };

  const { reign, have, need } = allas(key, item.type, place, now);
  const claimedNow = reign.owner !== me && eleg(have, need);
  if (claimedNow) {
    const claim = { id: newId(), at: at + 1, by: me, kind: 'claim', from: reign.owner ?? '', won: kind, foe, quiz };
    const entries = [...place.entries, claim];
    place = { ...place, owner: me, since: at, claims: reign.claims + 1, entries };
  }
  save(trim(new Map(log).set(key, place), me));

  if (claimedNow) {
    // The old owner's mercenaries leave.
    clearAt(key);
    setRemote(key);
    announce('kestrine:claim', { ...described(key, place), owner: me, at });
  }
  return { entries: place.entries.length, owner: place.owner, claimedNow, firstOfType };
}

const described = (key: string, { type, name, lon, lat }: PlaceRecord): ReleasedPlace => ({
  key,
  type,
  name,
  lon,
  lat,
});

/** How far the player is from winning a place. */
export function siegeState(item?: KeyedPlace | null, now = Date.now()): SiegeStanding {
  const key = poiKey(item);
  const { reign, have, need } = allas(key, item?.type ?? '', load().get(key), now);
  return {
    have: sumOf(have),
    need: sumOf(need),
    haveBy: have,
    needBy: need,
    leftBy: hianyzik(have, need),
    owner: reign.owner,
    mine: reign.owner === player.name,
    claims: reign.claims,
  };
}

/** The keys of all places that the player besieges, found in one pass for the whole map. */
export function siegeKeys(): Set<string> {
  const me = player.name;
  const besieged = [...load()].filter(([key, place]) => {
    const { owner, since, tavoli } = tenyleges(key);
    return owner !== me && sumOf(winsSinceClaim(place, me, tavoli ? since : 0)) > 0;
  });
  return new Set(besieged.map(([key]) => key));
}

function elenged(key: string, held: PlaceRecord, reason: LossReason, now: number): ReleasedPlace {
  // Otherwise a slow clock could date the loss before the claim, and every other device would keep the claim.
  const at = Math.max(now, tenyleges(key).changed + 2, held.last);
  const entries = capped([...held.entries, { id: newId(), at, by: player.name, kind: 'lost' }]);
  save(new Map(load()).set(key, { ...held, owner: null, since: 0, last: at, entries }));
  clearAt(key);
  const released = described(key, held);
  announce('kestrine:lost', { ...released, at, by: '', reason });
  return released;
}

/** Gives up the place that was won last, so that the player keeps those held for long. */
export function releaseOne(reason: LossReason = 'penalty', now = Date.now()): ReleasedPlace | null {
  const [latest] = [...load()]
    .filter(([, place]) => place.owner === player.name)
    .toSorted(([, a], [, b]) => b.since - a.since);
  return latest ? elenged(...latest, reason, now) : null;
}

/** Gives up the place with this key, if it is the player's. */
export function releasePlace(key: string, reason: LossReason = 'vanished', now = Date.now()): ReleasedPlace | null {
  const place = load().get(key);
  return place && place.owner === player.name ? elenged(key, place, reason, now) : null;
}
