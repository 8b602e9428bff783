import type { TrialKind } from '../foundation/config/config.quests';
import { t, type TextKey } from '../foundation/text/strings';
import type { GameKind } from '../game/missions/kinds';
import type { ActiveMission } from '../game/missions/state';
import type { CardContext, CardScreen } from '../places/card/screen';
import type { BoardKind } from '../places/made/boards';
import type { MapPlace } from '../places/types';
import type { LazyPart } from '../windows/part';

export interface TrialAt {
  place: MapPlace;
  /** The trial's name at this place. */
  title: string;
}

/** Draws a trial that helps to win the place of the card. */
export type TrialScreen = (host: HTMLElement, card: CardContext, trial: TrialAt) => unknown;

/** What a place offers besides its trials, or undefined if there is nothing now. */
export type PlaceOffer = (place: MapPlace, card: CardContext) => HTMLElement | undefined;

export const trials = new Map<TrialKind, LazyPart<TrialScreen>>();
/** Offers of some places, shown as bars under the story. */
export const placeBars: PlaceOffer[] = [];
/** Further buttons under the one that leads to the trials or the guards. */
export const placeButtons: PlaceOffer[] = [];

/** The game of a mission. `at` is the kind of place where its notice board stands, which the game's story names. */
export type MissionGame = (mission: ActiveMission, at: BoardKind) => CardScreen;

export const missionGames = new Map<GameKind, LazyPart<MissionGame>>();

export const missionGame =
  (
    title: TextKey,
    render: (host: HTMLElement, card: CardContext, mission: ActiveMission, at: BoardKind) => void,
  ): MissionGame =>
  (mission, at) => ({ title: t(title), render: (host, card) => render(host, card, mission, at) });
