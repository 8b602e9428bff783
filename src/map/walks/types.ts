import type { LonLat } from '../file/types';

export type WalkPointKind = 'corner' | 'mid' | 'path';

export interface WalkPoint {
  lon: number;
  lat: number;
  kind: WalkPointKind;
  /** At most two street names. */
  names: string[];
}

export interface WalkStart extends WalkPoint {
  /** Metres in a straight line from the centre of the search. */
  dist: number;
}

export interface WalkCheckpoint extends WalkPoint {
  /** Metres along the route. */
  at: number;
}

export interface WalkRoute {
  /** The length asked for, in metres. */
  length: number;
  /** The real length in metres. */
  dist: number;
  path: LonLat[];
  /** The last one is the route's target. */
  checkpoints: WalkCheckpoint[];
}

/** A way between two nodes. The edge lists of both hold the same record. */
export interface WalkEdge {
  a: number;
  b: number;
  /** Metres. */
  len: number;
  /** The cost of one metre when paths are searched. Busier roads cost more. */
  mult: number;
  /** Whether it has corners and sections where a tour may start or end. */
  street: boolean;
  name: string;
}

export interface WalkOptions {
  /** The shortest street section in metres that gets a mid-point. */
  midMin: number;
  /** Street directions closer than this many degrees count as one. */
  dirDeg: number;
  /** How many metres along a street its direction is measured, so that small kinks at a corner don't count. */
  dirMeters: number;
  /** The smallest turn in degrees that makes two differently named streets a corner. */
  turnDeg: number;
  /** The share by which a tour may be longer or shorter than asked for. */
  tolerance: number;
  /** A tour's target lies at least this share of the length away in a straight line. */
  minStraight: number;
  /** The approximate distance between checkpoints, in metres. */
  spacing: number;
  /** The largest number of points in a drawn route. */
  maxPoints: number;
  /** How far from the player a tour may start, in metres. */
  startMaxMeters: number;
}

/** The walkable ways around the player. Nodes are numbers, in the order they were made. */
export interface WalkingGraph {
  lon: number[];
  lat: number[];
  /** The edges of each node. */
  adj: WalkEdge[][];
  /** Metres in a degree of longitude. */
  kx: number;
  /** Metres in a degree of latitude. */
  ky: number;
  opts: WalkOptions;
  /** Nodes where a tour may start or end: corners first, then mid-points. */
  cand: number[];
  kind: (Exclude<WalkPointKind, 'path'> | undefined)[];
}
