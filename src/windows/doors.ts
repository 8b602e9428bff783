export interface MapPoint {
  lon: number;
  lat: number;
}

interface Doors {
  placeCard?: {
    close: () => void;
    /** A trial runs in it and must not be cut off. */
    locked: () => boolean;
  };
  /** Flies the camera to a place and lets its pin pulse. */
  showOnMap?: (lon: number, lat: number) => void;
  /** The market, with the price of a litre of elixir. */
  market?: { elixirPrice: number; open: () => void };
  /** The pin of a place just won celebrates; resolves when it is done. */
  celebrateClaim?: (place: MapPoint) => Promise<void>;
}

/** What the windows need from higher floors, which fill it in at start. What is absent isn't offered to the player. */
export const doors: Doors = {};
