import { currentUser } from '../../foundation/client/auth';
import { isRecord, storedRecord } from '../../foundation/stored';
import type { ActiveMission } from '../../game/missions/state';

/** The stored game of a mission. Another mission, or another account, starts a new game. */
export interface SavedGame<Game> {
  of: (mission: ActiveMission) => Game | undefined;
  keep: (mission: ActiveMission, game: Game) => void;
  clear: () => void;
}

export function savedGame<Game extends object>(
  name: 'dice' | 'makao',
  read: (stored: Record<string, unknown>) => Game | undefined,
): SavedGame<Game> {
  const record = storedRecord({
    name,
    read(stored) {
      if (!isRecord(stored)) return undefined;
      const game = read(stored);
      return game && { ...game, id: stored.id, user: stored.user };
    },
  });
  return {
    of(mission) {
      const game = record.get();
      const isOurs = game?.id === mission.id && (!game.user || game.user === currentUser()?.id);
      return isOurs ? game : undefined;
    },
    keep: ({ id }, game) => void record.set({ ...game, id, user: currentUser()?.id }),
    clear: record.clear,
  };
}
