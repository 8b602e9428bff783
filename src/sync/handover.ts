import { announce } from '../foundation/events';
import { clearStored, isRecord, restoreTexts, storedRecord, storedTexts } from '../foundation/stored';
import { reloadLog } from '../game/chronicle/log';
import { player } from '../game/player/player';
import { accountId, syncState, remember } from './memory';

/** By account, the stored texts of games that weren't saved when somebody else signed in here. */
type Games = Record<string, Record<string, string>>;

const aside = storedRecord<Games>({
  name: 'aside',
  read: (stored) =>
    isRecord(stored) ? (Object.fromEntries(Object.entries(stored).filter(([, game]) => isRecord(game))) as Games) : {},
});

/** What the engine does at a handover. Until it has loaded, only unanswered changes show that something is unsaved. */
let engine = {
  keepUnsaved: (): boolean => syncState().changes.length > 0,
  closeLastRun: (): void => undefined,
};

export const setHandoverSteps = (loaded: typeof engine): void => void (engine = loaded);

function keepAside(games: Games): void {
  if (Object.keys(games).length > 0) aside.set(games);
  else aside.clear();
}

/** Deletes the unsaved game of a deleted account. */
export function dropAside(user: string): void {
  const { [user]: _, ...others } = aside.get() ?? {};
  keepAside(others);
}

/**
 * Hands this device over to the signed-in account. Another account's game is cleared, or it would be saved under this
 * one. Its unsaved part is kept until its own account signs in here again.
 */
export function handOverGame(): void {
  const user = accountId();
  const { user: owner } = syncState();
  if (user === '' || owner === user) return;
  // A killed browser may have left a game of the owner in `aside`, but that is older than the one on this device.
  const { [user]: back, [owner]: _, ...others } = aside.get() ?? {};
  const games = owner && engine.keepUnsaved() ? { ...others, [owner]: storedTexts('handover') } : others;
  if (owner || back) clearStored('handover');
  // Stored only now, since the clearing has made room.
  keepAside(games);
  if (back) bringBack(back);
  remember({ user });
  if (owner || back) announce('kestrine:sync');
}

function bringBack(game: Games[string]): void {
  const { life, owed } = syncState();
  restoreTexts(game);
  reloadLog();
  player.reload();
  // Only the unsaved part was kept: the rest must come from the server before anything is sent.
  remember({ life, owed, joined: false });
  // As after a restart: the server may already know part of this game from a run that a killed browser has forgotten.
  engine.closeLastRun();
}
