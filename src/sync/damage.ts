import { removeDamaged } from '../foundation/stored';
import { fingerprint } from './fingerprint';
import { joinAnew } from './memory';

/** The server would take their loss for a change by the player, or not tell them again. */
const MISSED = ['coins', 'elixir', 'hp', 'guards', 'inventory', 'chronicle', 'avatar'] as const;

/** Lets the server's game come first where this device can't read its own any more. */
export function mendDamage(): void {
  // Looks at all of it.
  fingerprint();
  if (removeDamaged(MISSED)) joinAnew();
}
