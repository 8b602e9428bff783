/** Begins to keep the game of the signed-in player at the game server too. */
export function start(): void {}

/** Whether the first exchange after a sign-in is over, or none will come. */
export const settled = (): boolean => false;

/** Resolves when the exchange that follows a sign-in is over. */
export const idle = (): Promise<void> => Promise.resolve();

/** Saves what changed; with `force` also when nothing did. False when nothing was saved. */
export const push = (_force = false): Promise<boolean> => Promise.resolve(false);

/** Whether this device holds the game of the signed-in account: what is given now isn't lost under the server's. */
export const hasAccountState = (): boolean => false;
export const earlierEntries = (_place: string, _oldest?: unknown, _kind = ''): Promise<never[]> => Promise.resolve([]);
