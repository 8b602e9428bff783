const silent = (): void => {};

/**
 * Where the shell calls parts of the game that are not in the house yet. A part that moves in takes its entries away:
 * the shell stands above it and imports it.
 */
export const doors = {
  // The player's windows and marks
  askForPush: silent,
};
