import type { Game } from '../core/game';
import { closeSessions } from './sessions';
import type { Account } from './store';
import { dropTickets } from './tickets';

/**
 * The owner of the account's address has come. Until then anybody may have put it there: every other way into
 * the account goes.
 */
export function admitOwner(game: Game, { id, verified }: Account): void {
  if (verified) return;
  game.db.run(
    `UPDATE accounts SET password = NULL, google = NULL, apple = NULL, verified = 1,
       new_email = NULL, new_email_key = NULL WHERE id = ?`,
    [id],
  );
  dropTickets(game, 'newpass', id);
  closeSessions(game, id);
}
