import { storedRecord } from '../stored';

/** The query switches of the page's address; none where there is no page. */
export const QS = new URLSearchParams(typeof location === 'undefined' ? '' : location.search);

const appleWeb = storedRecord({ name: 'appleWeb', read: String, text: true });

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

/** Whether Apple's sign-in is offered in the browser. Remembered, since a reload loses the query. */
export function appleWebProba(): boolean {
  const choice = QS.get('apple');
  if (choice === '1' || choice === '0') appleWeb.set(choice);
  return appleWeb.get() === '1';
}
