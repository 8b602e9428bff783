import { asCount } from '../foundation/bounds';
import { loggedIn } from '../foundation/client/api';
import { currentUser } from '../foundation/client/auth';
import type { Stocks, Sums, SumsChange } from '../foundation/client/wire';
import { CONFIG } from '../foundation/config/config';
import { asText, asTexts, registerClear, isRecord, storedRecord } from '../foundation/stored';
import { isCounts, readSums } from './sums';

/** A change of the sums on this device, which the server may not have received. */
export type Change = Omit<SumsChange, 'ledger'>;

/** The state of this device's exchange with the server. */
export interface SyncState {
  /** The account whose game this device holds; empty before the first sign-in. */
  user: string;
  /** The account's state was fetched from the server, or wiped here: only then may this device send its own. */
  joined: boolean;
  /** Increases whenever another game begins here, so that late answers about the old one are recognised. */
  life: number;
  /** How far the chronicle was fetched. */
  cursor: string;
  /** Rows after `cursor` may be missing here, and with them places that the player holds. */
  missing: boolean;
  /** The ids of the chronicle's rows that the server has or has refused, as far as this device still holds them. */
  sent: string[];
  /** The fingerprint of what was saved last. */
  mark: string;
  /** The stamps of the picture that both sides have: the server's and this device's. */
  avatar: number;
  avatarAt: number;
  /** The values on which both sides agreed last. What differs from them was changed here since. */
  agreed: Partial<Stocks>;
  /** The sums after the last change; unknown with a server that keeps none, and before this device joined. */
  sums: Sums | undefined;
  /** The id under which the server records this device's changes. */
  ledger: string;
  /** Changes that the server hasn't answered, the oldest first. Each is sent unaltered until it is answered. */
  changes: Change[];
  /**
   * The id of the next change; if empty, the change gets the ledger's id. It is stored before there is a change: a
   * killed browser forgets its last minute, and must then send the same change under the same id.
   */
  next: string;
  /** The id of the last change that the server has answered. */
  told: string;
  /** How often the player had started over when this game began; unknown on a server that doesn't count. */
  wipes: number | undefined;
  /** By account, the id of the wipe that the server hasn't confirmed. */
  owed: Record<string, string>;
}

const asNumber = (value: unknown): number => (typeof value === 'number' ? value : 0);

function readChanges(stored: unknown): Change[] {
  if (!Array.isArray(stored)) return [];
  return stored.filter(isRecord).flatMap(({ id, from, to, gifts }) => {
    const [before, after] = [readSums(from), readSums(to)];
    return before && after ? { id: asText(id), from: before, to: after, gifts: isCounts(gifts) ? gifts : {} } : [];
  });
}

/**
 * Reads the sums and the changes that the server hasn't answered. An earlier version stored a single `change`, and in
 * `sums` the sums from before that change. It had no ledger before its first change. The server accepts no change
 * without a ledger, so the sums then count as unknown.
 */
function readLedger({ change, changes, ledger, next, sums }: Record<string, unknown>) {
  const names = { ledger: asText(ledger), next: asText(next) };
  return isRecord(change)
    ? { ...names, sums: readSums(change.to), changes: readChanges([{ ...change, from: sums }]) }
    : { ...names, sums: ledger ? readSums(sums) : undefined, changes: readChanges(changes) };
}

const read = (stored: unknown): SyncState | undefined =>
  isRecord(stored)
    ? {
        user: asText(stored.user),
        joined: stored.joined === true,
        life: asNumber(stored.life),
        cursor: asText(stored.cursor),
        missing: stored.missing === true,
        sent: asTexts(stored.sent),
        mark: asText(stored.mark),
        avatar: asNumber(stored.avatar),
        avatarAt: asNumber(stored.avatarAt),
        ...readLedger(stored),
        told: asText(stored.told),
        agreed: isRecord(stored.agreed) ? stored.agreed : {},
        wipes: asCount(stored.wipes),
        owed: isRecord(stored.owed) ? (stored.owed as Record<string, string>) : {},
      }
    : undefined;

const EMPTY = read({}) as SyncState;

const record = storedRecord({ name: 'sync', read });

export const syncState = (): SyncState => record.get() ?? EMPTY;

export const remember = (news: Partial<SyncState>): void => void record.set({ ...syncState(), ...news });

/** The signed-in account's id; empty without one, without a game server, or with the sync switched off. */
export const accountId = (): string => (CONFIG.sync.enabled && loggedIn() ? (currentUser()?.id ?? '') : '');

/** Resets the exchange for a new game of the signed-in account. */
function forget(): void {
  const { life, owed } = syncState();
  record.set({ ...EMPTY, user: accountId(), life: life + 1, owed });
}

registerClear(forget, 'sync');

/** Makes the sync fetch the server's game before it sends anything, as on a new device. */
export function joinAnew(): void {
  const { user, life, wipes, owed } = syncState();
  record.set({ ...EMPTY, user, life, wipes, owed, missing: true });
}
