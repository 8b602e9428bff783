import type { PerspectiveCamera } from 'three';

const silent = (): void => {};

/**
 * Where the shell calls parts of the game that are not in the house yet. A part that moves in takes its entries away:
 * the shell stands above it and imports it.
 */
export const doors = {
  // The player's windows and marks
  askForPush: silent,
  /** Draws the marker on the path of a walking tour when the player is as near to it as the fix is exact. */
  snapToTour: (_lon: number, _lat: number, _accuracy?: number): void => {},
  /** Moves a walking tour on by one position of the player. */
  tourStep: (_lon: number, _lat: number): void => {},
  updateTourMarks: (_camera: PerspectiveCamera): void => {},

  // Screens bound once, when the map starts
  wireTour: silent,
};
