import type { TokenAnswer } from '../src/foundation/client/wire';
import type { Settings } from './core/game';
import { createGameServer, type GameServer, type Outside } from './server';

/** A server in memory for tests; its clock stands still until a test changes `clock.now`. */
export function testServer(settings: Partial<Settings> = {}, outside: Partial<Outside> = {}) {
  const clock = { now: Date.parse('2026-06-01T10:00:00Z') };
  const server = createGameServer(
    { confirmEmail: false, pageUrl: 'https://kestrine.example/', testMode: true, ...settings },
    { now: () => clock.now, log: () => {}, ...outside },
  );
  return { ...server, clock };
}

/** The body of a registration with the security question answered. */
export async function registration({ app }: Pick<GameServer, 'app'>, name: string) {
  const { a, b, token } = (await app.inject('/auth/captcha')).json<{ a: number; b: number; token: string }>();
  return {
    email: `${name.toLowerCase()}@home.example`,
    name,
    password: `${name}'s password`,
    lang: 'en',
    terms: '2026',
    captcha_token: token,
    captcha_answer: String(a + b),
  };
}

/** A new player, and the header that sends requests as this player. */
export async function signUp(server: Pick<GameServer, 'app'>, name: string) {
  const payload = await registration(server, name);
  const answer = await server.app.inject({ method: 'POST', url: '/auth/register', payload });
  const { tokens, user } = answer.json<Required<TokenAnswer>>();
  return { tokens, user, headers: { authorization: `Bearer ${tokens.access_token}` } };
}
