import type { Habitat } from '../foundation/config/config.items';
import type { PlaceType } from '../foundation/config/config.placetypes';
import type { GeoPoint, WorldPoint } from '../map/earth/geo';
import type { LonLat } from '../map/file/types';
import type { FeatureCategory } from '../map/tiles/types';
import type { WalkPoint } from '../map/walks/types';

/** One polygon of a wood, a lake or the like, as its tile gave it. */
export interface SurfacePatch {
  /** The outer ring, then the holes. */
  rings: LonLat[][];
  /** How many points of the world's grid lie in it; counted up to a limit. */
  n: number;
  /** The grid points that become places. */
  pts: LonLat[];
}

/** A place as it is read from one tile. */
export interface RawPlace extends GeoPoint {
  type: MapPlaceType;
  name: string;
  /** The wood, lake or the like that the place belongs to. */
  folt?: SurfacePatch;
}

interface Listed extends GeoPoint, WorldPoint {
  name: string;
  /** Within the player's reach; kept up to date only for places that have a pin. */
  near: boolean;
}

/** A place of the map: it can be won, held and lost. */
export interface MapPlace extends Listed {
  /** Made from the type, name and position, so that every tile gives the same id. */
  id: string;
  type: MapPlaceType;
  owned: 'mine' | 'other' | null;
  /** The player has won trials there, but not yet the place. */
  siege: boolean;
}

interface Generated extends Listed {
  key: string;
  /** Always null: nobody can own the place. */
  owned: null;
}

export interface ForagePlace extends Generated {
  type: 'forage';
  /** The type of the places among which the point lies. */
  place: Habitat;
}

export interface TreasurePlace extends Generated {
  type: 'treasure';
  coins: number;
}

export interface WellPlace extends Generated {
  type: 'well';
  cat: FeatureCategory;
  /** The player has drawn from the well today. */
  kesz: boolean;
}

/** A notice that the game server puts on the map. */
export interface SharedPlace extends Generated {
  type: 'custom';
  kind: string;
  /** Names this spot in the logs of rewards. */
  visit: string;
  desc: string;
  /** Its own pictures as data URLs; absent when it has those of its kind. */
  icon?: string;
  cover?: string;
  /** Coins for a visit. */
  reward: number;
  /** The reward is given once, not every day. */
  once: boolean;
  /** Shown in place of `desc` after the reward. */
  rewardText: string;
}

/** A notice board, where the player takes missions. */
export interface BoardPlace extends Generated {
  type: 'board';
  /** What the board stands at: a map category, or "townhall"; empty when that isn't known. */
  cat: string;
}

/** Where a walking tour starts. It has a mark of its own on the map and isn't in the list of places. */
export interface BootPlace extends Generated {
  type: 'tour';
  /** `active`: the player has taken the tour. */
  role: 'active' | 'offer';
  kind: WalkPoint['kind'];
  /** The streets that meet there. */
  names: readonly string[];
}

export type GeneratedPlace = ForagePlace | TreasurePlace | WellPlace | SharedPlace | BoardPlace | BootPlace;

/** The types of place that the game makes by itself. */
type GeneratedType = 'forage' | 'treasure' | 'board' | 'tour' | 'well';

/** The types of place that the map gives. */
export type MapPlaceType = Exclude<PlaceType, GeneratedType>;

/** Anything that has a pin on the map. */
export type PlaceItem = MapPlace | GeneratedPlace;

/** A generated place before it gets its position on the running map. */
export type Unplaced<T extends GeneratedPlace> = Omit<T, keyof WorldPoint | 'near' | 'owned'>;

/** Identifies a place, also after the list has been made anew. */
export const placeId = ({ id, key }: { id?: string; key?: string }): string => id ?? key ?? '';
