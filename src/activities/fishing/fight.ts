import { MathUtils } from 'three';
import { CONFIG } from '../../foundation/config/config';
import type { FishItem } from '../../foundation/config/config.items';

const { lerp } = MathUtils;

/** "tart": the fight goes on; "kifogva": the fish is caught; "szakadt": the line broke; "kiakadt": the hook slipped. */
export type FightResult = 'tart' | 'kifogva' | 'szakadt' | 'kiakadt';

/** A hooked fish. Lengths are shares of the scale of tension, times are seconds. */
export interface FishFight {
  /** The fish's power, 0 to 1. */
  ero: number;
  /** The tension: at 0 the hook slips out, at 1 the line snaps. */
  p: number;
  /** How fast the tension changes, per second. */
  v: number;
  /** The middle and the width of the green band. */
  kozep: number;
  sav: number;
  rantas: number;
  /** The time in the band that tires the fish out, and the time collected so far. */
  kell: number;
  gyujt: number;
  t: number;
  /** The time until the next jerk. */
  kovRantas: number;
  /** When the last jerk was. */
  utolsoRantas: number;
}

/** Seconds. Longer frames are cut into such steps, so that the fight is the same on a slow device. */
const STEP = 1 / 60;
/** How fast the line tightens while the player pulls, and slackens while not: the tension's change in a second. */
const PULL = 0.55;
const SLACK = -0.5;
/** How quickly the line follows the hand. */
const GRIP = 6;
/** How far a fish of full power moves the green band to either side. */
const DRIFT = 0.12;
/** Seconds of the collected time that are lost in each second outside the band. */
const LOSS = 0.35;
/** The hook slips out once the fight has lasted this many times the seconds that tire the fish out. */
const PATIENCE = 3.5;

export function faraszto(fish: FishItem, r: () => number): FishFight {
  const { fight, fish: kinds } = CONFIG.fishing;
  const ero = kinds[fish].power;
  return {
    ero,
    p: 0.5,
    v: 0,
    kozep: 0.5,
    sav: lerp(...fight.band, ero),
    rantas: lerp(...fight.jerk, ero),
    kell: lerp(...fight.seconds, ero),
    gyujt: 0,
    t: 0,
    kovRantas: 0.6 + 0.8 * r(),
    utolsoRantas: 0,
  };
}

export const savban = ({ p, kozep, sav }: FishFight): boolean => Math.abs(p - kozep) <= sav / 2;

/** Lets the fish fight for `dt` seconds, however many, or until the fight is decided. `huz`: the player pulls. */
export function farasztLep(fight: FishFight, dt: number, huz: boolean, r: () => number): FightResult {
  let result: FightResult = 'tart';
  for (let left = dt; left > 0 && result === 'tart'; left -= STEP) result = step(fight, Math.min(STEP, left), huz, r);
  return result;
}

function step(fight: FishFight, dt: number, huz: boolean, r: () => number): FightResult {
  fight.t += dt;
  fight.v += ((huz ? PULL : SLACK) - fight.v) * Math.min(1, GRIP * dt);
  fight.p += fight.v * dt;
  fight.kovRantas -= dt;
  if (fight.kovRantas <= 0) jerk(fight, r);
  fight.kozep = 0.5 + DRIFT * fight.ero * Math.sin(0.9 * fight.t);
  if (fight.p >= 1) {
    fight.p = 1;
    return 'szakadt';
  }
  if (fight.p <= 0) {
    fight.p = 0;
    return 'kiakadt';
  }
  fight.gyujt = savban(fight) ? fight.gyujt + dt : Math.max(0, fight.gyujt - LOSS * dt);
  if (fight.gyujt >= fight.kell) return 'kifogva';
  return fight.t > PATIENCE * fight.kell ? 'kiakadt' : 'tart';
}

/** The fish jerks the line, mostly away from the player, sometimes towards them. */
function jerk(fight: FishFight, r: () => number): void {
  const way = r() < 0.7 ? 1 : -0.6;
  fight.p += way * fight.rantas * (0.6 + 0.4 * r());
  fight.utolsoRantas = fight.t;
  fight.kovRantas = (1.4 - 0.8 * fight.ero) * (0.6 + 0.8 * r());
}
