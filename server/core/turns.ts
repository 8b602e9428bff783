import { setImmediate as breathe } from 'node:timers/promises';

let last = Promise.resolve();

/**
 * Long work is cut into slices, and each slice waits here for its turn. Between two turns, whoever they belong to, all
 * short requests are answered that have come meanwhile.
 */
export const turn = (): Promise<void> => (last = last.then(() => breathe()));
