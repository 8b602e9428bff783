import type { TrialKind } from '../foundation/config/config.quests';
import type { CardContext } from '../places/card/screen';
import type { MapPlace } from '../places/types';

export interface TrialAt {
  place: MapPlace;
  /** The trial's name there. */
  title: string;
}

/** Draws a trial that helps to win the place of the card. */
export type TrialScreen = (host: HTMLElement, card: CardContext, trial: TrialAt) => unknown;

/** Something that a place offers beside its trials; nothing where or while it doesn't. */
export type PlaceOffer = (place: MapPlace, card: CardContext) => HTMLElement | undefined;

export const trials = new Map<TrialKind, TrialScreen>();
/** What there is to do at some places, as bars under the story. */
export const bars: PlaceOffer[] = [];
/** Further buttons under the one that leads to the trials. */
export const actions: PlaceOffer[] = [];
