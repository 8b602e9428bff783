import { removeDamaged } from '../foundation/stored';
import { fingerprint } from './fingerprint';
import { joinAnew } from './memory';

/** Values whose loss would look to the server like a change by the player, or which it wouldn't send again. */
const MISSED = ['coins', 'elixir', 'hp', 'guards', 'inventory', 'chronicle', 'avatar'] as const;

/** If this device can't read its own game any more, makes this sync fetch the server's before anything is sent. */
export function mendDamage(): void {
  // Reads all synced values, since damage is only found by reading.
  fingerprint();
  if (removeDamaged(MISSED)) joinAnew();
}
