import { removeDamaged } from '../foundation/stored';
import { fingerprint } from './fingerprint';
import { joinAnew } from './memory';

/** Values whose loss the server would take for the player's doing, or which it wouldn't send again. */
const MISSED = ['coins', 'elixir', 'hp', 'guards', 'inventory', 'chronicle', 'avatar'] as const;

/** If this device can't read its own game any more, has the server's fetched before anything is sent. */
export function mendDamage(): void {
  // Reads all that is synced: damage is only found by reading.
  fingerprint();
  if (removeDamaged(MISSED)) joinAnew();
}
