import { setTimeout as wait } from 'node:timers/promises';
import type { FastifyInstance } from 'fastify';
import type { Game } from '../core/game';
import { textBody } from '../core/schema';
import { hashPassword } from '../core/secrets';
import { admitOwner } from './owner';
import { checkEntries, keyOf } from './rules';
import { closeSessions, requireAccount } from './sessions';
import { checkLogin } from './signin';
import { findByLogin, isConfirmed } from './store';
import { checkTicket, dropTickets, mailTicket, useTicket } from './tickets';

/** Much longer than it takes to write a mail. */
const FORGOT_MS = 100;

/** Mailed links: asking for them, and what they do when they come back. */
export function linkRoutes(app: FastifyInstance, game: Game): void {
  app.post<{ Body: { token: string } }>('/auth/verify', { schema: textBody('token') }, ({ body }, reply) => {
    game.db.transaction(() => {
      const { id } = useTicket(game, 'verify', body.token);
      game.db.run('UPDATE accounts SET verified = 1 WHERE id = ?', [id]);
    });
    return reply.code(204).send();
  });

  app.post<{ Body: { lang: string } }>('/auth/verify/send', { schema: textBody('lang') }, (request, reply) => {
    const account = requireAccount(game, request);
    if (!isConfirmed(game, account)) {
      game.attempts.count('mail', { target: account.email_key, sender: request.ip });
      mailTicket(game, 'verify', account, request.body.lang);
    }
    return reply.code(204).send();
  });

  app.post<{ Body: { login: string; password: string; lang: string } }>(
    '/auth/verify/resend',
    { schema: textBody('login', 'password', 'lang') },
    async ({ body, ip }) => {
      const account = await checkLogin(game, { login: body.login, password: body.password, address: ip });
      if (isConfirmed(game, account)) return { verified: true };
      game.attempts.count('mail', { target: account.email_key, sender: ip });
      mailTicket(game, 'verify', account, body.lang);
      return { verified: false };
    },
  );

  app.post<{ Body: { login: string; lang: string } }>(
    '/auth/password/forgot',
    { schema: textBody('login', 'lang') },
    async ({ body, ip }, reply) => {
      // Counted by what was typed, so that the limit can't tell who has an account; nor must the time it takes.
      game.attempts.count('mail', { target: keyOf(body.login), sender: ip });
      const answer = wait(FORGOT_MS);
      const account = findByLogin(game, body.login);
      if (account && !account.disabled) mailTicket(game, 'newpass', account, body.lang);
      await answer;
      return reply.code(204).send();
    },
  );

  app.post<{ Body: { token: string; password: string } }>(
    '/auth/password/reset',
    { schema: textBody('token', 'password') },
    async ({ body: { token, password } }, reply) => {
      checkEntries({ password }, checkTicket(game, 'newpass', token).lang);
      const hash = await hashPassword(password);
      game.db.transaction(() => {
        const account = useTicket(game, 'newpass', token);
        // The link came by mail, which proves the address as well.
        admitOwner(game, account);
        game.db.run('UPDATE accounts SET password = ? WHERE id = ?', [hash, account.id]);
        dropTickets(game, 'newpass', account.id);
        closeSessions(game, account.id);
      });
      return reply.code(204).send();
    },
  );
}
