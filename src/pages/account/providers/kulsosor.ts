import { enabled } from '../../../foundation/client/api';
import { bringCode } from '../../../foundation/code';
import type { RowHost } from './row';

/** Shows the buttons of the providers offered here. Their code is loaded for the first window that has them. */
export async function kulsoSor(row: HTMLElement, host: RowHost): Promise<void> {
  if (!enabled()) return;
  const loaded = await bringCode(() => import('./row')).catch(() => undefined);
  loaded?.fillRow(row, host);
}
