import { bringCode } from '../../foundation/code';
import type { OpenedMaps } from '../../map/worker/messages';
import { booted } from './gate';

/** Brings the running game, and with it the 3D engine, which no earlier screen needs. */
export const loadGame = () => bringCode(() => import('../viewer/viewer'));

/** Opens the game on these maps. What fails here fails for the rest of the run. */
export async function startGame(opened: OpenedMaps, uncover: () => void): Promise<void> {
  const { startViewer } = await loadGame();
  uncover();
  const started = startViewer(opened);
  booted();
  await started;
}
