import { announce, listen } from '../foundation/events';

let isSettled = false;
/** Identifies the pass that is asking the server now, if any. */
let question: object | undefined;

/** Whether the first exchange of the run is over, or none will come. */
export const settled = (): boolean => isSettled;

/** Whether the game is asking the server for news from the player's other devices and places. */
export const isAskingServer = (): boolean => question !== undefined;

export const currentQuestion = () => question;

export const beginAsking = (): object => (question = {});

/** Ends this question, answered or not. A newer question stays open. */
export function endAsking(asked?: object): void {
  if (asked === question) question = undefined;
}

export function settle(): void {
  if (isSettled) return;
  isSettled = true;
  announce('kestrine:synced');
}

/** Runs a task when the first exchange of the run is over, or at once if it is over already. */
export function afterFirstSync(task: () => void): void {
  if (isSettled) task();
  else listen('kestrine:synced', task);
}
