import type { FastifyInstance } from 'fastify';
import type { Game } from '../core/game';
import { Refusal } from '../core/refusal';
import { textBody } from '../core/schema';
import { isPassword } from '../core/secrets';
import { isDeviceOf } from '../world/devices';
import { keyOf } from './rules';
import { closeSession, openSession, renewSession } from './sessions';
import { findById, findByLogin, isAdmitted, type Account } from './store';

interface Login {
  login: string;
  password: string;
  /** The network address of whoever asks. */
  address: string;
  device?: string;
}

/**
 * The device or the network address of a sign-in, if the account knows it: the account was the last to sign in on the
 * device, or its player has just set a new password from the address, through a mailed link.
 */
function knownSender(game: Game, account: string, { address, device = '' }: Login): string | undefined {
  if (isDeviceOf(game, account, device)) return device;
  return game.attempts.isTrusted({ target: account, sender: address }) ? address : undefined;
}

/** The account with this name or e-mail address and this password, or a refusal. */
export async function checkLogin(game: Game, attempted: Login): Promise<Account> {
  const { login, password, address } = attempted;
  const found = findByLogin(game, login);
  const known = found && knownSender(game, found.id, attempted);
  const action = known ? 'known' : 'signIn';
  // Attempts are counted by the login that was typed: a common limit would tell which name and address belong together.
  // An unconfirmed new address counts as the old one.
  const typed = keyOf(login);
  const target = found && found.new_email_key === typed ? found.email_key : typed;
  const attempt = known ? { target: found.id, sender: known } : { target, sender: address };
  game.attempts.count(action, attempt);
  const isRight = await isPassword(password, found?.password, address);
  // The password may have been changed while this one was hashed.
  const account = found && findById(game, found.id);
  if (!isRight || !account || account.password !== found.password) throw new Refusal(401, 'invalid_credentials');
  game.attempts.forgive(action, attempt);
  if (account.disabled) throw new Refusal(403, 'account_disabled');
  return account;
}

export function signInRoutes(app: FastifyInstance, game: Game): void {
  app.post<{ Body: { email: string; password: string; device_id: string } }>(
    '/auth/login',
    { schema: textBody('email', 'password', 'device_id') },
    async ({ body: { email: login, password, device_id: device }, ip }) => {
      const account = await checkLogin(game, { login, password, address: ip, device });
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
