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
  /** Where elixir is for sale, and what a litre costs. */
  market?: { elixirPrice: number; open: () => void };
  /** The pin of a place just won celebrates; resolves when it is done. */
  celebrateClaim?: (place: MapPoint) => Promise<void>;
}

/** What the windows ask of higher floors, which fill them in. What is absent isn't offered to the player. */
export const doors: Doors = {};
