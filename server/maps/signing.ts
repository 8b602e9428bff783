import { createHmac, timingSafeEqual } from 'node:crypto';

const sign = (path: string, expires: number, secret: string) =>
  createHmac('sha256', secret).update(`${path}\n${expires}`).digest('base64url');

/** The signed query with which the map host lets anybody download `path` until `expires` (unix seconds). */
export function signedQuery(path: string, expires: number, secret: string): string {
  return `expires=${expires}&token=${sign(path, expires, secret)}`;
}

/** Whether the query of a request has a signature for `path` that is still valid at `now` (unix seconds). */
export function isSigned(path: string, query: unknown, secret: string, now: number): boolean {
  const { expires, token } = (query ?? {}) as Record<string, unknown>;
  if (typeof expires !== 'string' || typeof token !== 'string' || !/^\d{1,12}$/.test(expires)) return false;
  const given = Buffer.from(token);
  const expected = Buffer.from(sign(path, Number(expires), secret));
  return given.length === expected.length && timingSafeEqual(given, expected) && now < Number(expires);
}
