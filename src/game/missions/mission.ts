import { t, type TextKey } from '../../foundation/text/strings';
import { player } from '../player/player';
import { isKind } from './kinds';
import { hajszaPihen, isUsedUp, type MissionOffer } from './offers';
import { cfg, chaseModels, enabled, retryMin, targetPoints } from './settings';
import { stepOf, type MissionEvent, type SignalDetail } from './signals';
import { MINUTE_MS, minutesLeft, refused, type AcceptResult, type ActiveMission, type MissionBoard } from './state';
import { load, save } from './store';

export interface MissionCompletion {
  mission: ActiveMission;
  /** Coins really paid. */
  coins: number;
  xp: number;
  /** Today's paid missions were used up. */
  capped: boolean;
}

export const active = (now = Date.now()): ActiveMission | null => load(now).active;

/** Minutes until a mission may be taken again after a drop. */
export const cooldownLeft = (now = Date.now()): number => minutesLeft(load(now).cooldownUntil, now);

const dailyCap = (): number => cfg().dailyRewarded || Infinity;

/** How many more missions pay coins today. */
export const rewardedLeft = (now = Date.now()): number => Math.max(0, dailyCap() - load(now).done);

/** Takes a board's offer; one mission can be carried at a time. */
export function accept(
  offer: MissionOffer | null | undefined,
  { key, name, cat, lon, lat }: MissionBoard,
  now = Date.now(),
): AcceptResult<'off' | 'busy' | 'cooldown' | 'dropped'> {
  if (!enabled() || !offer || !isKind(offer.kind)) return refused('off');
  const state = load(now);
  const { id, kind, n, type, model, points, coins, xp } = offer;
  if (state.active) return refused('busy');
  if (state.cooldownUntil > now) return refused('cooldown');
  if (isUsedUp(state, id) || hajszaPihen(state, id, now)) return refused('dropped');
  const taken: ActiveMission = {
    id,
    kind,
    n,
    type: type ?? null,
    have: 0,
    coins,
    xp,
    ...(model && { model }),
    ...(points && { points: Math.round(points) }),
    board: { key, name, cat, lon, lat },
    at: now,
  };
  save({ ...state, active: taken });
  return { ok: true };
}

/** Whether an offer is from this day. Offers of earlier days are on no board any more, so they needn't be hidden. */
const isOfDay = (id: string, day: string): boolean => id.includes(`|${day}|`);

const including = (ids: string[], id: string): string[] => (ids.includes(id) ? ids : [...ids, id]);

/** Gives the mission up: its offer is gone for today, and no other may be taken for a while. */
export function drop(now = Date.now()): boolean {
  const state = load(now);
  if (!state.active) return false;
  const { id } = state.active;
  save({
    ...state,
    active: null,
    dropped: isOfDay(id, state.day) ? including(state.dropped, id) : state.dropped,
    cooldownUntil: now + cfg().dropCooldownMin * MINUTE_MS,
  });
  return true;
}

export const chaseRetryMin = (): number => retryMin('chase');

/** The mission's game was lost: its offer comes back later today, and others may be taken at once. */
export function fail(now = Date.now()): boolean {
  const state = load(now);
  if (!state.active) return false;
  const { id, kind } = state.active;
  const back = isOfDay(id, state.day) ? { [id]: now + retryMin(kind) * MINUTE_MS } : {};
  save({ ...state, active: null, chaseBack: { ...state.chaseBack, ...back } });
  return true;
}

/** Advances the player's mission by an event. Returns the completion, already paid, if this was the last step. */
export function jel(event: MissionEvent, detail: SignalDetail = {}, now = Date.now()): MissionCompletion | null {
  const state = load(now);
  if (!state.active) return null;
  const step = stepOf(state.active, event, detail);
  if (step === 0) return null;
  const { n, have } = state.active;
  const mission = { ...state.active, have: Math.min(n, have + step) };
  if (mission.have < n) {
    save({ ...state, active: mission });
    return null;
  }
  const capped = state.done >= dailyCap();
  save({ ...state, active: null, done: state.done + 1, finished: including(state.finished, mission.id) });
  const coins = capped ? 0 : mission.coins;
  player.addCoins(coins);
  if (mission.xp > 0) player.addXp(mission.xp, 'mission');
  return { mission, coins, xp: mission.xp, capped };
}

type Described = Pick<MissionOffer, 'kind' | 'n' | 'model' | 'points'> & { type?: string | null };

export function text(mission: Described | null | undefined): string {
  if (!mission?.kind) return '';
  const { kind, n, type, model, points } = mission;
  if (kind === 'chase') {
    const models = chaseModels();
    return t(`mission.k.chase.${models.find((known) => known === model) ?? models[0]}` as TextKey);
  }
  if (kind === 'target') return t('mission.k.target', { n: points ?? targetPoints() });
  return t(`mission.k.${kind}`, { n, ...(kind === 'type' && { type: t(`poi.${type}` as TextKey) }) });
}

/** `capped`: no coins are paid any more today. */
export function rewardText(mission: { coins: number; xp: number } | null | undefined, capped = false): string {
  if (!mission) return '';
  const { coins, xp } = mission;
  return capped || !coins ? t('mission.rewardXp', { xp }) : t('mission.reward', { coins, xp });
}
