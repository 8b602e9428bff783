export interface MapPoint {
  lon: number;
  lat: number;
}

interface Doors {
  placeCard?: {
    close: () => void;
    /** Whether a trial runs in the card, which must not be cut off. */
    locked: () => boolean;
  };
  /** Flies the camera to a place and lets its pin pulse. */
  showOnMap?: (lon: number, lat: number) => void;
  /** The market, with the price of a litre of elixir. */
  market?: { elixirPrice: number; open: () => void };
  /** Lets the pin of a place just won celebrate; resolves when the celebration is over. */
  celebrateClaim?: (place: MapPoint) => Promise<void>;
}

/** What windows need from higher floors, which add it at start. What is absent isn't offered to the player. */
export const doors: Doors = {};
