import type { FastifyInstance } from 'fastify';
import type { Game } from '../core/game';
import { Refusal } from '../core/refusal';
import { textBody } from '../core/schema';
import { isPassword } from '../core/secrets';
import { keyOf } from './rules';
import { closeSession, openSession, renewSession } from './sessions';
import { findById, findByLogin, isAdmitted, type Account } from './store';

interface Login {
  login: string;
  password: string;
  address: string;
}

/** The account that opens to this name or address and password. */
export async function checkLogin(game: Game, { login, password, address }: Login): Promise<Account> {
  const attempt = { target: keyOf(login), sender: address };
  game.attempts.count('signIn', attempt);
  const found = findByLogin(game, login);
  const isRight = await isPassword(password, found?.password);
  // The password may have been changed while this one was hashed.
  const account = found && findById(game, found.id);
  if (!isRight || !account || account.password !== found.password) throw new Refusal(401, 'invalid_credentials');
  game.attempts.forgive('signIn', attempt);
  if (account.disabled) throw new Refusal(403, 'account_disabled');
  return account;
}

export function signInRoutes(app: FastifyInstance, game: Game): void {
  app.post<{ Body: { email: string; password: string } }>(
    '/auth/login',
    { schema: textBody('email', 'password') },
    async ({ body, ip }) => {
      const account = await checkLogin(game, { login: body.email, password: body.password, address: ip });
      if (!isAdmitted(game, account)) throw new Refusal(403, 'email_unverified');
      return openSession(game, account);
    },
  );

  app.post<{ Body: { refresh_token: string } }>(
    '/auth/refresh',
    { schema: textBody('refresh_token') },
    ({ body }, reply) => reply.send(renewSession(game, body.refresh_token)),
  );

  app.post<{ Body: { refresh_token: string; device_id: string } }>(
    '/auth/logout',
    { schema: textBody('refresh_token', 'device_id') },
    ({ body }, reply) => {
      game.db.transaction(() => {
        const player = closeSession(game, body.refresh_token);
        if (player) for (const hook of game.onSignOut) hook(player, body.device_id);
      });
      return reply.code(204).send();
    },
  );
}
