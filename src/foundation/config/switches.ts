import { DEPLOYMENT } from './deployment';

/** The query switches of the page's address; none where there is no page. */
export const QS = new URLSearchParams(typeof location === 'undefined' ? '' : location.search);

/** Whether the page is served by a development host, where switches may point to other servers. */
export function isLocalHost(host: string): boolean {
  return (
    host === 'localhost' ||
    host === '[::1]' ||
    host.endsWith('.local') ||
    /^(127|10)\.\d+\.\d+\.\d+$/.test(host) ||
    /^192\.168\.\d+\.\d+$/.test(host)
  );
}

/** A server's origin: the switch of this name on a development host, else the one of the build. */
export function originFrom(name: 'maps' | 'api', built: string): string {
  const host = typeof location === 'undefined' ? '' : location.hostname;
  return (isLocalHost(host) && QS.get(name)) || built;
}

/** Turns all the ways to write a server's address into the same text. */
function absolute(server: string): string {
  try {
    return new URL(server, location.href).href.replace(/\/+$/, '');
  } catch {
    return server;
  }
}

/**
 * The prefix of all stored keys. If the page's address names another game server than the build, that server gets keys
 * of its own: anybody can make such a link, and the server behind it must neither receive nor change the player's
 * session and game.
 */
export function storePrefix(): string {
  const home = DEPLOYMENT.apiUrl;
  const named = absolute(originFrom('api', home));
  return home === '' || named === absolute(home) ? 'kestrine.' : `kestrine@${named}.`;
}
