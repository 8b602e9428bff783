import type { Game } from '../core/game';
import { keyOf } from './rules';
import { dropUnconfirmedAddress, findById, reload, shownEmail, type Account } from './store';
import { textsFor } from './texts';
import { mailConfirmation } from './tickets';

/**
 * Changes the account's e-mail address. The player sees the new one and can sign in with it at once. It may be
 * mistyped, though: until the link mailed to it is opened, the account belongs to whoever reads the mails to the old
 * one.
 */
export function changeAddress(game: Game, id: string, email: string, sender: string): void {
  const key = keyOf(email);
  if (key === findById(game, id)?.email_key) {
    game.db.run('UPDATE accounts SET email = ?, new_email = NULL, new_email_key = NULL WHERE id = ?', [email, id]);
    return;
  }
  game.attempts.count('newAddress', { sender: id });
  game.db.transaction(() => {
    game.db.run('UPDATE accounts SET new_email = ?, new_email_key = ? WHERE id = ?', [email, key, id]);
    const account = reload(game, id);
    mailConfirmation(game, account, sender);
    // An unconfirmed old address may be a stranger's, who gets only a few notices a day. Without a notice the change is
    // refused, since a thief may have requested it.
    if (game.settings.mailFrom && !account.verified) {
      game.attempts.count('notice', { target: account.email_key, sender });
    }
    const { subject, text } = textsFor(account.lang).newEmailMail;
    game.mail({ to: account.email, subject, text: text(game.settings.pageUrl) });
  });
}

/** Confirms the address that the player gave last. Called when the link mailed to it is opened. */
export function confirmAddress(game: Game, account: Account): void {
  const email = shownEmail(account);
  dropUnconfirmedAddress(game, email);
  game.db.run('UPDATE accounts SET email = ?, email_key = ?, verified = 1 WHERE id = ?', [
    email,
    keyOf(email),
    account.id,
  ]);
}
