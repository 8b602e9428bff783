/** The game's page, which also opens at the address of its folder. */
export const PAGE = 'index.html';

/**
 * How the offline worker treats a request: `start` is for the game's page, `file` for any other file of this build, and
 * `model` for an enemy's model. `other` requests are left to the browser.
 */
export type RequestKind = 'start' | 'file' | 'model' | 'other';

/** A file's path in the page's folder, or '' outside it. Leaves out the query, which may hold a ticket from a mail. */
export function fileAt(address: string, folder: string): string {
  const { origin, pathname } = new URL(address);
  const path = origin + pathname;
  return path.startsWith(folder) ? path.slice(folder.length) || PAGE : '';
}

/** `files` has the build's files by name, so requests for maps and those to the game server are `other`. */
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
