import { today } from '../../foundation/day';
import { hash, rng, shuffle } from '../../foundation/rng';
import { clamp } from '../../map/earth/geo';
import { rankIndex } from '../player/levels';
import { player } from '../player/player';
import { FAJTAK, FIXED_KINDS, isFixed, KINDS, type BoardSurroundings, type FixedKind, type MissionKind } from './kinds';
import { cfg, chaseModels, enabled, fok, targetPoints, tourOnBoard } from './settings';
import type { MissionsState } from './state';
import { load } from './store';

export interface MissionOffer {
  /** The board's key, the local date and the kind: the same for every player. */
  id: string;
  kind: MissionKind;
  /** How many wins, finds or the like complete the mission. */
  n: number;
  /** The type of place where a `type` mission is won. */
  type?: string;
  /** Who is chased. */
  model?: string;
  /** The score to reach at the target. */
  points?: number;
  coins: number;
  xp: number;
}

const BARE: BoardSurroundings = {
  tipusok: [],
  ujfajta: [],
  szabad: 0,
  idegen: 0,
  gyujto: 0,
  lada: 0,
  zsak: 0,
  birtok: 0,
};

type Draw = () => number;

const pick = <T>(list: readonly T[], draw: Draw): T | undefined => list[Math.floor(draw() * list.length)];

/**
 * The fixed missions in the order that the board has on this day. The order has random numbers of its own, so that
 * switching off a fixed mission doesn't change the drawn ones.
 */
const fixSorrend = (boardKey: string, day: string): FixedKind[] =>
  shuffle([...FIXED_KINDS], rng(hash(`fixek|${boardKey}|${day}`)));

/** The coins that a mission pays: within the set range, more with each rank. */
export function tallerFor(base: number, level: number): number {
  const { min, max } = cfg().coins;
  const position = (clamp(base, 5, 15) - 5) / 10;
  return clamp(Math.round((min + position * (max - min)) * (1 + 0.05 * rankIndex(level))), min, max);
}

/** Whether a mission that the player failed is still hidden from its board. */
export const hajszaPihen = ({ chaseBack }: MissionsState, id: string, now: number): boolean =>
  (chaseBack[id] ?? 0) > now;

/** Whether an offer was dropped or completed today. */
export const isUsedUp = ({ dropped, finished }: MissionsState, id: string): boolean =>
  dropped.includes(id) || finished.includes(id);

/** A player's visit to a board: the board's key, the time, and the player's level and missions. */
interface Visit {
  key: string;
  now: number;
  day: string;
  level: number;
  state: MissionsState;
}

const countFor = (kind: MissionKind, level: number): number => FAJTAK[kind].n[fok(level)];

function offerOf(kind: MissionKind, { key, day, level }: Visit): MissionOffer {
  const { base, xp } = FAJTAK[kind];
  const n = countFor(kind, level);
  return { id: `${key}|${day}|${kind}`, kind, n, coins: tallerFor(base(n), level), xp: xp(n) };
}

const isFree = ({ id }: MissionOffer, { state }: Visit): boolean => !isUsedUp(state, id) && id !== state.active?.id;

function fixedOffer(kind: FixedKind, visit: Visit): MissionOffer | undefined {
  const { key, now, day, level, state } = visit;
  const offer = offerOf(kind, visit);
  const isOn =
    kind === 'tour'
      ? tourOnBoard() && state.tourRestUntil <= now
      : cfg()[kind].enabled && !hajszaPihen(state, offer.id, now);
  if (!isOn || !isFree(offer, visit)) return undefined;
  if (kind === 'chase') return { ...offer, model: pick(chaseModels(), rng(hash(`hajsza|${key}|${day}`))) };
  return kind === 'target' ? { ...offer, points: targetPoints(level) } : offer;
}

function drawnOffers(visit: Visit, around: BoardSurroundings): MissionOffer[] {
  const draw = rng(hash(`kuldetes|${visit.key}|${visit.day}`));
  return shuffle([...KINDS], draw)
    .filter((kind) => !isFixed(kind) && (FAJTAK[kind].need?.(around, countFor(kind, visit.level)) ?? true))
    .map((kind) => offerOf(kind, visit))
    .filter((offer) => isFree(offer, visit))
    .slice(0, cfg().offers)
    .map((offer) => (offer.kind === 'type' ? { ...offer, type: pick(around.tipusok.toSorted(), draw) } : offer));
}

/** Today's missions of a board: the fixed ones first, then the drawn ones. */
export function offers(
  board: { key: string } | null | undefined,
  surroundings: Partial<BoardSurroundings> = {},
  { now = Date.now(), level = player.level }: { now?: number; level?: number } = {},
): MissionOffer[] {
  if (!board?.key || !enabled()) return [];
  const visit: Visit = { key: board.key, now, day: today(now), level, state: load(now) };
  const fixed = fixSorrend(visit.key, visit.day).map((kind) => fixedOffer(kind, visit));
  return [...fixed.filter((offer) => offer !== undefined), ...drawnOffers(visit, { ...BARE, ...surroundings })];
}
