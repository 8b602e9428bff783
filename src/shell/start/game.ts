import { bringCode } from '../../foundation/code';

/** Brings the running game, and with it the 3D engine, which no earlier screen needs. */
export const loadGame = () => bringCode(() => import('../viewer/viewer'));
