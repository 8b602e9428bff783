import { CONFIG } from '../foundation/config/config';
import type { ChronicleRow } from '../game/chronicle/exchange';
import type { ChronicleEntry } from '../game/chronicle/rows';
import { rowsOf } from './rows';
import { beginTransfer } from './transfer';

/**
 * What happened at a place before the oldest row that is shown, the newest first. `kind`: rows of one kind only. The
 * rows aren't kept: this device holds only the latest of each place.
 */
export async function earlierEntries(placeKey: string, oldest?: ChronicleEntry, kind = ''): Promise<ChronicleRow[]> {
  if (placeKey === '') return [];
  const before = oldest?.at ? new Date(oldest.at).toISOString() : '';
  const query = new URLSearchParams({ limit: String(CONFIG.sync.page), place: placeKey, kind, before });
  return rowsOf(await beginTransfer().ask(`chronicle?${query.toString()}`)).toReversed();
}
