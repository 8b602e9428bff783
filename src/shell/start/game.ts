import { bringCode } from '../../foundation/code';

/** Loads the code of the running game, and with it the 3D engine, which no earlier screen needs. */
export const loadGame = () => bringCode(() => import('../viewer/viewer'));
