/*
 * Turns a value of unknown shape into a complete missions state, so that the code behind it
 * needn't check members again. Damage costs as little as possible: a wrong number becomes 0 and a
 * wrong list is emptied, while an incomplete mission or tour becomes null as a whole.
 */
import { asCount } from '../../foundation/bounds';
import { asTexts, isRecord } from '../../foundation/stored';
import { isKind } from './kinds';
import { URES, type ActiveMission, type MissionsState, type TourState } from './state';

/**
 * NaN is excluded because every comparison with it is false: a block that ends at NaN would never
 * hold.
 */
const isNumber = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value);

const hasNumbers = (value: unknown, ...names: string[]): value is Record<string, unknown> =>
  isRecord(value) && names.every((name) => isNumber(value[name]));

const isPlace = (value: unknown): boolean => hasNumbers(value, 'lon', 'lat');

/**
 * The entries of `names` aren't checked, only that it is a list.
 */
const isWalkPoint = (value: unknown): boolean => isRecord(value) && isPlace(value) && Array.isArray(value.names);

/**
 * An empty list passes, so a tour without checkpoints is still read.
 */
const isListOf = (value: unknown, test: (entry: unknown) => boolean): boolean =>
  Array.isArray(value) && value.every(test);

const isLonLat = (value: unknown): boolean => isListOf(value, isNumber) && (value as number[]).length === 2;

/** The stored mission, or null if it is incomplete or of a kind that the game no longer has. */
function asMission(value: unknown): ActiveMission | null {
  // `type`, `model` and `points` aren't checked, as a mission may lack them.
  const isMission =
    hasNumbers(value, 'n', 'have', 'coins', 'xp', 'at') &&
    typeof value.id === 'string' &&
    isKind(value.kind) &&
    isPlace(value.board);
  return isMission ? (value as unknown as ActiveMission) : null;
}

/**
 * A tour that lacks one of these is dropped entirely, so a name added here discards tours stored
 * without it.
 */
const TOUR_NUMBERS = ['len', 'dist', 'at', 'startAt', 'next', 'got', 'missed', 'fast', 'coins', 'cpAt', 'cpTime'];

function asTour(value: unknown): TourState | null {
  const isTour =
    hasNumbers(value, ...TOUR_NUMBERS) &&
    typeof value.id === 'string' &&
    isWalkPoint(value.start) &&
    isListOf(value.path, isLonLat) &&
    isListOf(value.cps, (point) => isWalkPoint(point) && hasNumbers(point, 'at'));
  return isTour ? (value as unknown as TourState) : null;
}

const asNumber = (value: unknown): number => (isNumber(value) ? value : 0);

/**
 * Drops single bad entries: `{ a: 5, b: 'x' }` becomes `{ a: 5 }`.
 */
function asTimes(value: unknown): Record<string, number> {
  if (!isRecord(value)) return {};
  return Object.fromEntries(Object.entries(value).filter((entry): entry is [string, number] => isNumber(entry[1])));
}

/** Reads a state from the store or the server. Members that this version doesn't know are kept. */
export function readState(stored: unknown): MissionsState | undefined {
  // An empty record still gives a state, with revision 0. The order below matters: defaults, then
  // the stored members, then the checked ones, which must come last to replace the raw values.
  if (!isRecord(stored)) return undefined;
  return {
    ...URES,
    ...stored,
    rev: asCount(stored.rev) ?? 0,
    active: asMission(stored.active),
    day: typeof stored.day === 'string' ? stored.day : '',
    done: asNumber(stored.done),
    dropped: asTexts(stored.dropped),
    finished: asTexts(stored.finished),
    cooldownUntil: asNumber(stored.cooldownUntil),
    chaseBack: asTimes(stored.chaseBack),
    tour: asTour(stored.tour),
    tourPaid: asNumber(stored.tourPaid),
    tourCooldownUntil: asNumber(stored.tourCooldownUntil),
    tourRestUntil: asNumber(stored.tourRestUntil),
  };
}
