import type { PlaceItem } from '../types';
import type { ScreenRun } from './run';

/** What a screen can do with the card that shows it. */
export interface CardContext {
  /** The place as it is now: the map's list may have been made anew. */
  readonly item: PlaceItem;
  readonly run: ScreenRun;
  /** Shows another screen above this one, or alone. */
  push: (screen: CardScreen, alone?: boolean) => void;
  /** Goes back to the screen below. */
  pop: () => void;
  /** To be called when what the place offers has changed, so that its front shows it. */
  renew: () => void;
  close: () => void;
  /** Whether the player stands here, or has paid the way for this. */
  isThere: (what: string) => boolean;
  /**
   * Lets the player do this here: free on the spot, for elixir from afar, after which only × closes the card. False
   * when there is too little elixir, which the player is told.
   */
  travel: (what: string) => boolean;
}

/** A screen of the place card. */
export interface CardScreen {
  title: string;
  /** The `what` that `travel` was paid for, if it is good for one game only: it is used up when the game begins. */
  paidFor?: string;
  /** The screen that replaces this one, on the way back, once the place has been won. */
  onceWon?: () => CardScreen;
  /** Draws it into its empty host. It starts from scratch each time it shows. */
  render: (host: HTMLElement, card: CardContext) => void;
}

/** The first screen of a kind of place, made for one opening of the card. */
export interface CardFront extends CardScreen {
  /** Stays above the screens that follow. */
  band?: HTMLElement;
  /** Called when the place's data has changed, or the player has come within its reach or left it. */
  renew?: (item: PlaceItem) => void;
}

/** All places of the map have one kind of front; what the game makes has one for each type. */
export type FrontKind = 'map' | 'forage' | 'treasure' | 'well' | 'custom' | 'board' | 'tour';

const fronts = new Map<FrontKind, (item: never) => CardFront>();

/** Hands the card the fronts of a kind of place. */
export const registerFront = <Item extends PlaceItem>(kind: FrontKind, make: (item: Item) => CardFront): void =>
  void fronts.set(kind, make);

export const frontOf = (kind: FrontKind, item: PlaceItem): CardFront | undefined => fronts.get(kind)?.(item as never);
