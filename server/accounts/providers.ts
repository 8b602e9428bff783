import { createHash } from 'node:crypto';
import { createRemoteJWKSet, errors, jwtVerify, type JWTPayload } from 'jose';
import type { Game, Provider, ProviderKeys } from '../core/game';
import { Refusal } from '../core/refusal';

/** The key sets that the providers publish; fetched at the first use. */
export const PROVIDER_KEYS: ProviderKeys = {
  google: createRemoteJWKSet(new URL('https://www.googleapis.com/oauth2/v3/certs')),
  apple: createRemoteJWKSet(new URL('https://appleid.apple.com/auth/keys')),
};

const ISSUERS: Record<Provider, string[]> = {
  google: ['https://accounts.google.com', 'accounts.google.com'],
  apple: ['https://appleid.apple.com'],
};

/** The errors of a key set that couldn't be fetched: they don't mean that the token is invalid. */
const UNREACHABLE = new Set(['ERR_JWKS_TIMEOUT', 'ERR_JOSE_GENERIC']);

/** The person whom a provider vouches for. */
export interface Identity {
  /** The person's identifier at this provider. */
  id: string;
  /** Empty if the person didn't share it with the game. */
  email: string;
  emailConfirmed: boolean;
  name: string;
}

export interface Proof {
  token: string;
  /** The random text that the game made for this sign-in; Apple's tokens carry its hash. */
  nonce?: string;
}

const textOf = (value: unknown) => (typeof value === 'string' ? value : '');

/** Reads an identity token, or refuses one that isn't meant for this game, isn't fresh or isn't the provider's. */
export async function identify(game: Game, provider: Provider, { token, nonce = '' }: Proof): Promise<Identity> {
  const { googleClientId, appleClientId } = game.settings;
  const clientIds = provider === 'google' ? googleClientId : appleClientId;
  if (!clientIds) throw new Refusal(503, 'not_ready');

  let claims: JWTPayload;
  try {
    const verified = await jwtVerify(token, game.providerKeys[provider], {
      issuer: ISSUERS[provider],
      audience: clientIds.split(',').map((id) => id.trim()),
      algorithms: ['RS256'],
      requiredClaims: ['sub', 'exp'],
      currentDate: new Date(game.now()),
    });
    claims = verified.payload;
  } catch (error) {
    if (!(error instanceof errors.JOSEError) || UNREACHABLE.has(error.code)) throw new Refusal(503, 'server_error');
    throw new Refusal(401, `${provider}_invalid`, { reason: error.message });
  }
  if (provider === 'apple' && (!nonce || claims['nonce'] !== createHash('sha256').update(nonce).digest('hex'))) {
    throw new Refusal(401, 'apple_invalid', { reason: 'unexpected "nonce" claim value' });
  }
  return {
    id: textOf(claims.sub),
    email: textOf(claims['email']),
    emailConfirmed: String(claims['email_verified']) === 'true',
    name: textOf(claims['name']),
  };
}
