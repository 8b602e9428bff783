/** The game's page, which also opens at the address of its folder. */
export const PAGE = 'index.html';

/**
 * How the offline worker answers: a `start` from one version, a `file` of this build from its copy, a `model` from a store
 * of its own; `other` not at all.
 */
export type RequestKind = 'start' | 'file' | 'model' | 'other';

/** A file's name in the page's folder, whatever the query, which may hold a ticket from a mail. */
export function fileAt(address: string, folder: string): string {
  const { origin, pathname } = new URL(address);
  const path = origin + pathname;
  return path.startsWith(folder) ? path.slice(folder.length) || PAGE : '';
}

/** `files` has every file of the build by its name. The player's own data, maps and the game server are none of them. */
export function kindOf(request: Request, folder: string, files: object): RequestKind {
  const { method, headers, url, mode, cache } = request;
  const file = fileAt(url, folder);
  if (method !== 'GET' || !file || headers.has('Range')) return 'other';
  if (file === PAGE) return mode === 'navigate' ? 'start' : 'other';
  // A request for a new copy must reach the host. `cachestore.ts` checks new models, and caches them itself.
  if (cache === 'reload') return 'other';
  if (`/${file}`.includes('/models/')) return cache === 'no-cache' ? 'other' : 'model';
  return Object.hasOwn(files, file) ? 'file' : 'other';
}
