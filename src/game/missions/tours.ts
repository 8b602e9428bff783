import type { WalkPoint, WalkRoute } from '../../map/walks/types';
import * as bag from '../bag/inventory';
import { player } from '../player/player';
import { tourCfg } from './settings';
import { MINUTE_MS, minutesLeft, refused, type AcceptResult, type TourState } from './state';
import { load, save } from './store';
import { walk, xpFor, type TourStepResult } from './tourwalk';
import { isSeenAtStop, unseenSince, type TourFix } from './unseen';

/** The player's previous position: a checkpoint may lie between it and the next one. */
let tourUtolso: TourFix | undefined;

export const tour = (now = Date.now()): TourState | null => load(now).tour;

/** How many more tours pay coins today. */
export const tourPaidLeft = (now = Date.now()): number => Math.max(0, tourCfg().daily - load(now).tourPaid);

/** Minutes until a new tour may be taken after a finished one. */
export const tourRestLeft = (now = Date.now()): number => minutesLeft(load(now).tourRestUntil, now);

/** Minutes until a new tour may be taken after a dropped one. */
export const tourCooldownLeft = (now = Date.now()): number => minutesLeft(load(now).tourCooldownUntil, now);

type Route = WalkRoute | null | undefined;

/** The coins for a whole route on which no checkpoint is reached too fast. */
export function tourCoins(route: Route): number {
  const { perCheckpoint, bonus } = tourCfg();
  return route ? route.checkpoints.length * perCheckpoint + (bonus[route.length] ?? 0) : 0;
}

export const tourXp = (route: Route): number => (route ? xpFor(route.dist) : 0);

export const tourMinutes = (route: Route): number =>
  route ? Math.max(1, Math.round((route.dist / 1000 / tourCfg().walkKmh) * 60)) : 0;

/** Metres along the route to the checkpoint reached last; 0 before the start. */
export const tourWalked = (taken: TourState | null | undefined): number => (taken?.started ? taken.cpAt : 0);

const asPoint = ({ lon, lat, kind, names }: WalkPoint): WalkPoint => ({ lon, lat, kind, names: names.slice(0, 2) });

const inUnits = (degrees: number): number => Math.round(degrees * 100_000);

function newTour(start: WalkPoint, route: WalkRoute, day: string, now: number): TourState {
  const { length: len, dist, path, checkpoints } = route;
  return {
    id: `tour|${day}|${inUnits(start.lon)},${inUnits(start.lat)}|${Math.round(len)}`,
    len,
    dist: Math.round(dist),
    at: now,
    start: asPoint(start),
    path,
    cps: checkpoints.map((point) => ({ ...asPoint(point), at: Math.round(point.at) })),
    started: false,
    startAt: 0,
    next: 0,
    got: 0,
    missed: 0,
    fast: 0,
    coins: 0,
    cpAt: 0,
    cpTime: 0,
    paid: null,
  };
}

export function tourAccept(
  start: WalkPoint | null | undefined,
  route: Route,
  now = Date.now(),
): AcceptResult<'off' | 'bad' | 'busy' | 'cooldown' | 'rest'> {
  if (!tourCfg().enabled) return refused('off');
  if (!start || !route || route.path.length < 2 || route.checkpoints.length === 0) return refused('bad');
  const state = load(now);
  if (state.tour) return refused('busy');
  if (state.tourCooldownUntil > now) return refused('cooldown');
  if (state.tourRestUntil > now) return refused('rest');
  tourUtolso = undefined;
  save({ ...state, tour: newTour(start, route, state.day, now) });
  return { ok: true };
}

export function tourDrop(now = Date.now()): boolean {
  const state = load(now);
  if (!state.tour) return false;
  tourUtolso = undefined;
  save({ ...state, tour: null, tourCooldownUntil: now + tourCfg().dropCooldownMin * MINUTE_MS });
  return true;
}

/** Called only after the step is stored, so that nothing is paid twice. */
function pay({ reached, done }: TourStepResult): void {
  for (const { coins } of reached) player.addCoins(coins);
  if (!done) return;
  player.addCoins(done.coins);
  player.addXp(done.xp, 'mission');
  if (done.gift) bag.add(done.gift);
}

/** Advances the taken tour to the player's new position and pays for it. Null when nothing happened. */
export function tourStep(lon: number, lat: number, now = Date.now()): TourStepResult | null {
  const state = load(now);
  const from = tourUtolso;
  tourUtolso = undefined;
  if (!state.tour || !Number.isFinite(lon) || !Number.isFinite(lat)) return null;

  const to = { lon, lat };
  const taken = { ...state.tour };
  const pays = state.tourPaid < tourCfg().daily;
  const unseen = unseenSince(taken, from, now);
  const result = walk(taken, { from: from ?? to, to, now, unseen, pays, gifts: bag.forageCatalog() });
  const isSeen = unseen && isSeenAtStop(taken, to, unseen, now);
  if (!result.done) tourUtolso = { ...to, at: now, unseen: isSeen ? undefined : unseen };
  if (!result.started && result.reached.length === 0) return null;

  const beganToPay = taken.paid === true && !state.tour.paid;
  const tourPaid = state.tourPaid + Number(beganToPay);
  const rest = result.done && { tourRestUntil: now + tourCfg().restMin * MINUTE_MS };
  save({ ...state, tour: result.done ? null : taken, tourPaid, ...rest });
  pay(result);
  return result;
}
