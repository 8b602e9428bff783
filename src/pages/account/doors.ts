interface Doors {
  /** Resolves when no pass of the sync runs. */
  syncIdle?: () => Promise<unknown>;
  /** A demonstration plays, which needs no account. */
  demoRuns?: () => boolean;
  /** The tutorial comes first, or it isn't known yet whether it will. */
  tutorialPending?: () => boolean;
  /** The buttons of other accounts that a player may sign in with. */
  providerRow?: (mode: 'signin' | 'signup', window: { close(): void; say(message: string): void }) => Node;
}

/** What the account windows ask of parts of the game that fill these in. */
export const doors: Doors = {};
