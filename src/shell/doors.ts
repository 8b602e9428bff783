import type { PerspectiveCamera } from 'three';

const silent = (): void => {};

/**
 * Where the shell calls parts of the game that are not in the house yet. A part that moves in takes its entries away:
 * the shell stands above it and imports it.
 */
export const doors = {
  // Places
  checkVanishedPlaces: silent,

  // Enemies
  preloadModels: (_ids: readonly string[]): void => {},
  /** Installed app: fetches the enemies that the device lacks. */
  downloadModels: silent,
  /** The same with the first map, so that the player sees how far it is. */
  fetchModels: (_onProgress: (progress: { loaded: number; total: number }) => void): Promise<void> => Promise.resolve(),
  /** Installed app: how many bytes of enemies the device lacks. */
  missingModels: (): Promise<number> => Promise.resolve(0),

  // The player's windows and marks
  paintFreeCompass: (_camera: PerspectiveCamera): void => {},
  askForPush: silent,
  /** Draws the marker on the path of a walking tour when the player is as near to it as the fix is exact. */
  snapToTour: (_lon: number, _lat: number, _accuracy?: number): void => {},
  /** Moves a walking tour on by one position of the player. */
  tourStep: (_lon: number, _lat: number): void => {},
  updateTourMarks: (_camera: PerspectiveCamera): void => {},

  // Screens bound once, when the map starts
  wireEagle: silent,
  wireFreeCompass: silent,
  wireMailFlag: silent,
  wireMarket: silent,
  wireMissions: silent,
  wireTour: silent,
};
