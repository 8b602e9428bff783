/**
 * How the offline worker answers: `model` from its store, whatever the network; `code` fresh while there is a network;
 * `content` from the cache once it is there; `other` not at all.
 */
export type RequestKind = 'model' | 'code' | 'content' | 'other';

const PAST_CACHE: RequestCache[] = ['no-cache', 'reload'];
/** Their names change with their content, so a kept copy is never old. */
export const STAMPED = /\/assets\/[^/]+-[\w-]{8}\.\w+$/;
const MAPS = /(\.map|\/maps\.json)$/;
const CODE = /(^|\/)$|\.(html?|m?js|css|json|webmanifest)$/i;

export interface Origins {
  /** Of the page. */
  origin: string;
  /** Every address of the game server, without its query. */
  server: readonly string[];
}

export function kindOf(request: Request, { origin, server }: Origins): RequestKind {
  const { method, headers, url } = request;
  const { origin: asked, pathname } = new URL(url);
  if (method !== 'GET' || asked !== origin || server.includes(asked + pathname)) return 'other';
  // A player's own data, a part of a file, a country's map or the list of them.
  if (headers.has('Authorization') || headers.has('Range') || MAPS.test(pathname)) return 'other';
  // Who asks past the cache judges the answer before it keeps it.
  if (pathname.includes('/models/')) return PAST_CACHE.includes(request.cache) ? 'other' : 'model';
  if (STAMPED.test(pathname)) return 'content';
  return request.mode === 'navigate' || CODE.test(pathname) ? 'code' : 'content';
}
