import { randomUUID } from 'node:crypto';
import type { FastifyRequest } from 'fastify';
import type { TokenAnswer } from '../../src/foundation/client/wire';
import type { Game, Player } from '../core/game';
import { Refusal } from '../core/refusal';
import { hashToken, randomToken } from '../core/secrets';
import { userOf, type Account } from './store';

const ACCESS_MS = 15 * 60_000;
const REFRESH_MS = 90 * 24 * 3_600_000;
/** A renewal whose answer was lost may be repeated for this long. */
const GRACE_MS = 30_000;

export const SESSIONS = [
  `CREATE TABLE IF NOT EXISTS sessions (
    id TEXT PRIMARY KEY,
    account TEXT NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
    replaced INTEGER NOT NULL DEFAULT 0
  ) STRICT`,
  'CREATE INDEX IF NOT EXISTS sessions_of_account ON sessions (account)',
  `CREATE TABLE IF NOT EXISTS tokens (
    hash TEXT PRIMARY KEY,
    session TEXT NOT NULL REFERENCES sessions (id) ON DELETE CASCADE,
    kind TEXT NOT NULL,
    expires_at INTEGER NOT NULL,
    used_at INTEGER
  ) STRICT`,
  'CREATE INDEX IF NOT EXISTS tokens_of_session ON tokens (session)',
  'CREATE INDEX IF NOT EXISTS tokens_by_end ON tokens (expires_at)',
];

/** All that a request needs to show who sends it. */
type Signed = Pick<FastifyRequest, 'headers'>;

interface Bearer extends Account {
  session: string;
  replaced: number;
  used_at: number | null;
}

function findBearer(game: Game, kind: 'access' | 'refresh', token: string): Bearer | undefined {
  return game.db.get<Bearer>(
    `SELECT accounts.*, sessions.id AS session, replaced, used_at FROM tokens
     JOIN sessions ON sessions.id = tokens.session JOIN accounts ON accounts.id = sessions.account
     WHERE hash = ? AND kind = ? AND expires_at > ?`,
    [hashToken(token), kind, game.now()],
  );
}

/** The holder of a live token, or the refusal that tells the device why its session is over. */
function requireBearer(game: Game, kind: 'access' | 'refresh', token: string): Bearer {
  const bearer = findBearer(game, kind, token);
  if (!bearer) throw new Refusal(401, 'unauthorized');
  if (bearer.disabled) throw new Refusal(403, 'account_disabled');
  if (bearer.replaced) throw new Refusal(401, 'session_replaced');
  return bearer;
}

function bearerToken(request: Signed): string | undefined {
  return /^Bearer +(\S+)$/i.exec(request.headers.authorization ?? '')?.[1];
}

/** The signed-in account with the session that asks. */
export function requireAccount(game: Game, request: Signed): Bearer {
  return requireBearer(game, 'access', bearerToken(request) ?? '');
}

/** Whether the request comes from a device where this account is signed in. */
export function isSignedIn(game: Game, request: Signed, account: string): boolean {
  const bearer = findBearer(game, 'access', bearerToken(request) ?? '');
  return bearer?.id === account && bearer.replaced === 0;
}

export function requirePlayer(game: Game, request: Signed): Player {
  const { id, name, lang } = requireAccount(game, request);
  return { id, name, lang };
}

export const findPlayer = (game: Game, request: Signed): Player | undefined =>
  bearerToken(request) ? requirePlayer(game, request) : undefined;

function issueTokens(game: Game, session: string, account: Account): TokenAnswer {
  game.db.run('DELETE FROM tokens WHERE expires_at <= ?', [game.now()]);
  const issue = (kind: 'access' | 'refresh', expiresAt: number) => {
    const token = randomToken();
    game.db.run('INSERT INTO tokens (hash, session, kind, expires_at) VALUES (?, ?, ?, ?)', [
      hashToken(token),
      session,
      kind,
      expiresAt,
    ]);
    return token;
  };
  const refreshUntil = game.now() + REFRESH_MS;
  return {
    tokens: {
      access_token: issue('access', game.now() + ACCESS_MS),
      refresh_token: issue('refresh', refreshUntil),
      expires_in: ACCESS_MS / 1000,
      refresh_expires_at: new Date(refreshUntil).toISOString(),
    },
    user: userOf(game, account),
  };
}

/** Signs the account in here; the device where it was signed in learns so at its next call. */
export function openSession(game: Game, account: Account): TokenAnswer {
  return game.db.transaction(() => {
    const session = randomUUID();
    game.db.run('DELETE FROM sessions WHERE account = ? AND id NOT IN (SELECT session FROM tokens)', [account.id]);
    game.db.run('UPDATE sessions SET replaced = 1 WHERE account = ?', [account.id]);
    game.db.run('INSERT INTO sessions (id, account) VALUES (?, ?)', [session, account.id]);
    return issueTokens(game, session, account);
  });
}

/** Trades a refresh token for a new pair. A token that comes back late was copied: its session ends. */
export function renewSession(game: Game, refreshToken: string): TokenAnswer {
  const bearer = requireBearer(game, 'refresh', refreshToken);
  const { session, used_at: usedAt } = bearer;
  if (usedAt !== null && game.now() - usedAt > GRACE_MS) {
    game.db.run('DELETE FROM sessions WHERE id = ?', [session]);
    throw new Refusal(401, 'unauthorized');
  }
  return game.db.transaction(() => {
    if (usedAt === null) {
      // A repeated renewal leaves twins: the first one that is used ends the others.
      game.db.run("UPDATE tokens SET used_at = ? WHERE session = ? AND kind = 'refresh' AND used_at IS NULL", [
        game.now(),
        session,
      ]);
    }
    return issueTokens(game, session, bearer);
  });
}

/** Signs out the device that holds this token; gives the player, if there was a session. */
export function closeSession(game: Game, refreshToken: string): Player | undefined {
  const bearer = findBearer(game, 'refresh', refreshToken);
  if (bearer) game.db.run('DELETE FROM sessions WHERE id = ?', [bearer.session]);
  return bearer;
}

/** Ends the account's sessions, except the given one; gives how many were live. */
export function closeSessions(game: Game, account: string, except = ''): number {
  return game.db.transaction(() => {
    const live = game.db.all('SELECT id FROM sessions WHERE account = ? AND id <> ? AND replaced = 0', [
      account,
      except,
    ]);
    game.db.run('DELETE FROM sessions WHERE account = ? AND id <> ?', [account, except]);
    return live.length;
  });
}
