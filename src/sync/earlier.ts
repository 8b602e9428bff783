import { CONFIG } from '../foundation/config/config';
import type { ChronicleRow } from '../game/chronicle/exchange';
import type { ChronicleEntry } from '../game/chronicle/rows';
import { rowsOf } from './rows';
import { beginTransfer } from './transfer';

/**
 * The chronicle's rows of a place from before the oldest one shown, newest first. `kind` limits them to one kind. They
 * aren't stored: this device keeps only the latest rows of each place.
 */
export async function earlierEntries(placeKey: string, oldest?: ChronicleEntry, kind = ''): Promise<ChronicleRow[]> {
  if (placeKey === '') return [];
  const before = oldest?.at ? new Date(oldest.at).toISOString() : '';
  const query = new URLSearchParams({ limit: String(CONFIG.sync.page), place: placeKey, kind, before });
  return rowsOf(await beginTransfer().ask(`chronicle?${query.toString()}`)).toReversed();
}
