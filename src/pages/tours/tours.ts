/** Leads the player with a board's walking mission to the start of a tour. There are no tours yet. */
export const turaHirdetmenyrol = (): Promise<void> => Promise.resolve();
