import type { Game } from '../core/game';
import { Refusal } from '../core/refusal';
import { hashToken, randomToken } from '../core/secrets';
import { keyOf } from './rules';
import { findById, shownEmail, type Account } from './store';
import { textsFor } from './texts';

const HOUR = 3_600_000;

/** How long a mailed link works, by its purpose, which is also the name of its parameter in the page's address. */
const LIFE_MS = { verify: 72 * HOUR, newpass: HOUR };
/** How long an expired link is remembered, so that the server can say why it no longer works. */
const REMEMBERED_MS = 30 * 24 * HOUR;

type Purpose = keyof typeof LIFE_MS;

export const TICKETS = `CREATE TABLE IF NOT EXISTS mail_tickets (
  hash TEXT PRIMARY KEY,
  account TEXT NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
  purpose TEXT NOT NULL,
  email_key TEXT NOT NULL,
  expires_at INTEGER NOT NULL,
  used INTEGER NOT NULL DEFAULT 0
) STRICT`;

/** The link for a new password goes to the account's old address, since a new one may be mistyped. */
const mailboxOf = (purpose: Purpose, account: Account) => (purpose === 'verify' ? shownEmail(account) : account.email);

/** Mails a link that works once and only while the account keeps this address. */
export function mailTicket(game: Game, purpose: Purpose, account: Account, fallbackLang = ''): void {
  const token = randomToken();
  const to = mailboxOf(purpose, account);
  game.db.run('DELETE FROM mail_tickets WHERE expires_at < ?', [game.now() - REMEMBERED_MS]);
  game.db.run('INSERT INTO mail_tickets (hash, account, purpose, email_key, expires_at) VALUES (?, ?, ?, ?, ?)', [
    hashToken(token),
    account.id,
    purpose,
    keyOf(to),
    game.now() + LIFE_MS[purpose],
  ]);
  const link = new URL(game.settings.pageUrl);
  link.searchParams.set(purpose, token);
  const { subject, text } = textsFor(account.lang || fallbackLang)[`${purpose}Mail`];
  // The mail greets nobody by name: a stranger may have signed up with this address, and players choose their names.
  game.mail({ to, subject, text: text(link.href) });
}

/** Mails the link that confirms the address that the player gave last. Refuses if there were too many such mails. */
export function mailConfirmation(game: Game, account: Account, sender: string, fallbackLang = ''): void {
  const mail = { target: keyOf(shownEmail(account)), sender };
  game.attempts.count('mail', mail);
  if (game.settings.mailFrom) game.attempts.count('confirmation', mail);
  mailTicket(game, 'verify', account, fallbackLang);
}

/** The account that a mailed link belongs to, or the refusal that says why the link is dead. */
export function checkTicket(game: Game, purpose: Purpose, token: string): Account {
  const ticket = game.db.get<{ account: string; email_key: string; expires_at: number; used: number }>(
    'SELECT * FROM mail_tickets WHERE hash = ? AND purpose = ?',
    [hashToken(token), purpose],
  );
  const account = ticket && findById(game, ticket.account);
  if (!account) throw new Refusal(404, 'not_found');
  if (ticket.used) throw new Refusal(410, 'token_used');
  if (ticket.email_key !== keyOf(mailboxOf(purpose, account))) throw new Refusal(409, 'email_changed');
  if (ticket.expires_at <= game.now()) throw new Refusal(410, 'token_expired');
  return account;
}

/** Like `checkTicket`, but also uses up the link. */
export function useTicket(game: Game, purpose: Purpose, token: string): Account {
  const account = checkTicket(game, purpose, token);
  game.db.run('UPDATE mail_tickets SET used = 1 WHERE hash = ?', [hashToken(token)]);
  return account;
}

/** Deletes the unused links that were mailed for this purpose before the account changed. */
export function dropTickets(game: Game, purpose: Purpose, account: string): void {
  game.db.run('DELETE FROM mail_tickets WHERE account = ? AND purpose = ? AND used = 0', [account, purpose]);
}
