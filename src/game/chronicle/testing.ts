import { startPlayer } from '../player/testing';
import { WIN_KINDS } from './rows';
import { byKind, fajtakItt, type WinsByKind } from './siege';

/** The chronicle's modules, loaded anew: call `startPlayer` first. */
export const loadChronicle = async () => ({
  ...(await import('./claim')),
  ...(await import('./exchange')),
  ...(await import('./key')),
  ...(await import('./log')),
  ...(await import('./owner')),
  ...(await import('./queries')),
  ...(await import('./remote')),
});

/** A device with this stored content. Its player is Ilka, who is signed in unless `account` is empty. */
export async function startChronicle(content: Record<string, unknown> = {}, account = 'u1') {
  const { player, store, stored } = await startPlayer({ name: 'Ilka', ...content });
  const { CONFIG } = await import('../../foundation/config/config');
  CONFIG.api.baseUrl = 'https://game.example';
  const auth = await import('../../foundation/client/auth');
  const signIn = (id: string, name = 'Ilka') => {
    const tokens = { access_token: id, refresh_token: id };
    auth.accept({ status: 200, data: { tokens, user: { id, name } } });
  };
  if (account) signIn(account);

  const news: [name: string, detail: unknown][] = [];
  const { listen } = await import('../../foundation/events');
  for (const name of ['kestrine:claim', 'kestrine:lost', 'kestrine:reconciled'] as const) {
    listen(name, (detail) => news.push([name, detail]));
  }
  return {
    player,
    store,
    stored,
    news,
    signIn,
    signOut: auth.forget,
    chronicle: await loadChronicle(),
    guards: await import('../guards/guards'),
    placeops: await import('./placeops'),
  };
}

export type Device = Awaited<ReturnType<typeof startChronicle>>;

export const mill = { type: 'windmill', name: 'Old Mill', lon: 19.040235, lat: 47.497912 };
export const MILL = 'Old Mill|windmill|-35366,-37665';

/** Wins by kind, given in the order of `WIN_KINDS`; 0 for the kinds left out at the end. */
export const wins = (...counts: number[]): WinsByKind => byKind((kind) => counts[WIN_KINDS.indexOf(kind)] ?? 0);

/** Wins one trial of each kind at the place, a second apart. */
export function conquer({ chronicle }: Device, place: typeof mill, at: number) {
  return [...fajtakItt(place.type)].map((kind, i) => chronicle.record(place, { kind }, at + i * 1000)).at(-1);
}

/** A stored place, as the log keeps it. */
export const place = (members: object) => ({
  type: 'windmill',
  name: '',
  first: 1,
  last: 1,
  owner: null,
  since: 0,
  entries: [],
  ...members,
});
