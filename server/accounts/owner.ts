import type { Game } from '../core/game';
import { closeSessions } from './sessions';
import type { Account } from './store';
import { dropTickets } from './tickets';

/**
 * Gives the account to whoever has just proved that its address is theirs. Until now, anybody may have registered with
 * that address, so every other way into the account is removed.
 */
export function giveToAddressOwner(game: Game, { id, verified }: Account): void {
  if (verified) return;
  game.db.run(
    `UPDATE accounts SET password = NULL, google = NULL, apple = NULL, verified = 1,
       new_email = NULL, new_email_key = NULL WHERE id = ?`,
    [id],
  );
  dropTickets(game, 'newpass', id);
  closeSessions(game, id);
}
