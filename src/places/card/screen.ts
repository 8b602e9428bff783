import type { PlaceItem } from '../types';
import type { ScreenRun } from './run';

/** What a screen can do with the card that shows it. */
export interface CardContext {
  /** The place as it is now: the map's list may have been made anew. */
  readonly item: PlaceItem;
  readonly run: ScreenRun;
  /** Shows another screen above this one. `alone`: "back" then leads to the card's first screen. */
  push: (screen: CardScreen, alone?: boolean) => void;
  /** Goes back to the screen below. */
  pop: () => void;
  /** Call this when the place's offer has changed, so that the front shows the change. */
  renew: () => void;
  close: () => void;
  /** Whether the player stands at the place, or has paid for the journey to do `what`. */
  isThere: (what: string) => boolean;
  /**
   * Lets the player do `what` at the place: free on the spot, for elixir from afar. Once elixir is paid, only × closes
   * the card. When there is too little elixir, tells the player and returns false.
   */
  travel: (what: string) => boolean;
}

/** A screen of the place card. */
export interface CardScreen {
  title: string;
  /**
   * The `what` for which `travel` was paid, if the payment covers one game only. It is used up when the game begins.
   */
  paidFor?: string;
  /** The screen that replaces this one, on the way back, once the place has been won. */
  onceWon?: () => CardScreen;
  /** Draws the screen into its empty host, from scratch each time the screen is shown. */
  render: (host: HTMLElement, card: CardContext) => void;
}

/** The first screen of a kind of place, made for one opening of the card. */
export interface CardFront extends CardScreen {
  /** Stays above every later screen of the card. */
  band?: HTMLElement;
  /** Called when the place's data has changed, or when the player has come within reach of the place or left it. */
  renew?: (item: PlaceItem) => void;
}

/** All places of the map have one kind of front; what the game makes has one for each type. */
export type FrontKind = 'map' | 'forage' | 'treasure' | 'well' | 'custom' | 'board' | 'tour';

const fronts = new Map<FrontKind, (item: never) => CardFront>();

/** Registers the function that makes the card's front for a kind of place. */
export const registerFront = <Item extends PlaceItem>(kind: FrontKind, make: (item: Item) => CardFront): void =>
  void fronts.set(kind, make);

export const frontOf = (kind: FrontKind, item: PlaceItem): CardFront | undefined => fronts.get(kind)?.(item as never);
