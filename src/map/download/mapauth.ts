import { call, enabled } from '../../foundation/client/api';
import { mapUrlFor } from '../../foundation/config/helpers';
import { asText, isRecord } from '../../foundation/stored';

/** A signature is renewed this many seconds before it expires. */
const RENEW_BEFORE = 60;
/** Seconds after which a server that gives no signatures is asked again. */
const ASK_AGAIN_AFTER = 300;

interface Signature {
  /** Empty if the server gives no signatures. */
  query: string;
  /** The time of expiry, in seconds since 1970. */
  lejar: number;
}

const signatures = new Map<string, Signature>();

/**
 * The address of a country's map file, with a signature if the game server gives one. Signatures expire: use the
 * address at once.
 */
export async function signedMapUrl(code: string): Promise<string> {
  const url = mapUrlFor(code);
  const path = enabled() && pathOf(url);
  const query = path && (await queryFor(path));
  return query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url;
}

function pathOf(url: string): string | undefined {
  try {
    return new URL(url, globalThis.location?.href).pathname;
  } catch {
    return undefined;
  }
}

async function queryFor(path: string): Promise<string> {
  const now = Date.now() / 1000;
  const kept = signatures.get(path);
  if (kept && kept.lejar - RENEW_BEFORE > now) return kept.query;

  const answer = await call(`mapToken?path=${encodeURIComponent(path)}`, { auth: false });
  if (answer?.status !== 200 || !isRecord(answer.data)) return '';
  const query = asText(answer.data.query);
  const lejar = query ? Number(answer.data.expires) || 0 : now + ASK_AGAIN_AFTER + RENEW_BEFORE;
  signatures.set(path, { query, lejar });
  return query;
}
