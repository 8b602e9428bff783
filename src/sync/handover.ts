import { announce } from '../foundation/events';
import { clearStored, isRecord, putBack, storedRecord, textsOf } from '../foundation/stored';
import { forgetLog } from '../game/chronicle/log';
import { player } from '../game/player/player';
import { account, memory, remember } from './memory';

/** By account, the stored texts of games that weren't saved when somebody else signed in here. */
type Games = Record<string, Record<string, string>>;

const aside = storedRecord<Games>({
  name: 'aside',
  read: (stored) =>
    isRecord(stored) ? (Object.fromEntries(Object.entries(stored).filter(([, game]) => isRecord(game))) as Games) : {},
});

/** How games go and come back. Without the engine, only changes that got no answer tell that something is unsaved. */
let engine = {
  keepUnsaved: (): boolean => memory().changes.length > 0,
  closeLastRun: (): void => undefined,
};

export const handOverBy = (loaded: typeof engine): void => void (engine = loaded);

function keepAside(games: Games): void {
  if (Object.keys(games).length > 0) aside.set(games);
  else aside.clear();
}

/** Nobody comes back for the game of a deleted account. */
export function dropAside(user: string): void {
  const { [user]: _, ...others } = aside.get() ?? {};
  keepAside(others);
}

/**
 * The game on this device becomes that of whoever is signed in. One of another account ends: it would go up in this
 * one's name. What isn't saved of it waits until its own account signs in here again.
 */
export function takeOver(): void {
  const user = account();
  const { user: owner } = memory();
  if (user === '' || owner === user) return;
  // Should a killed browser have left one of the owner's, it is older than the game that is here.
  const { [user]: back, [owner]: _, ...others } = aside.get() ?? {};
  const games = owner && engine.keepUnsaved() ? { ...others, [owner]: textsOf('handover') } : others;
  if (owner || back) clearStored('handover');
  // Only now there is room for certain.
  keepAside(games);
  if (back) bringBack(back);
  remember({ user });
  if (owner || back) announce('kestrine:sync');
}

function bringBack(game: Games[string]): void {
  const { life, owed } = memory();
  putBack(game);
  forgetLog();
  player.reload();
  // What the server has of it was left out, and must come before anything goes up.
  remember({ life, owed, joined: false });
  // As after a restart: the server may know some of it from a run that a killed browser has forgotten.
  engine.closeLastRun();
}
