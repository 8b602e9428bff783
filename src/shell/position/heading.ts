import { clamp, flatDistance, mercX, mercY, type GeoPoint } from '../../map/earth/geo';

const RADIANS = Math.PI / 180;

/** The shorter way round from one angle to another. */
const turn = (from: number, to: number): number => Math.atan2(Math.sin(to - from), Math.cos(to - from));

/** `target`, plus or minus whole turns, as close to `yaw` as possible: the camera turns all the way between the two. */
export const nearestYaw = (yaw: number, target: number): number => yaw + turn(yaw, target);

/** An event of the orientation sensor; iOS adds the compass heading. */
export type OrientationNotice = Pick<DeviceOrientationEvent, 'absolute' | 'alpha'> & { webkitCompassHeading?: number };

/** Where the phone points, in degrees clockwise from north; nothing when the notice isn't relative to north. */
export function phoneHeading({ webkitCompassHeading, absolute, alpha }: OrientationNotice): number | undefined {
  if (webkitCompassHeading !== undefined) return webkitCompassHeading;
  return absolute && alpha !== null ? 360 - alpha : undefined;
}

/**
 * The yaw, in radians, that puts a compass heading at the top of the screen. Both arguments are in degrees;
 * `screenAngle` tells how far the screen itself is turned.
 */
export const yawFor = (heading: number, screenAngle: number): number => -((heading + screenAngle) % 360) * RADIANS;

/** How far off its direction the view may be before it turns, in radians. */
export const SLACK = {
  /** The compass of a resting phone varies by this much, which moves the edge of the screen by two pixels. */
  phone: 0.0044,
  /** Nobody walks straight, nor is the direction of each fix exact: 10 degrees. */
  walk: 10 * RADIANS,
  /** A direction measured over some metres is more reliable: 5 degrees. */
  way: 5 * RADIANS,
};

/**
 * How far the view, at `held`, has to turn towards `yaw` to be off by no more than `slack`. So a trembling phone
 * doesn't move the view, and the view follows a slow turn evenly.
 */
export function turnBeyondSlack(held: number, yaw: number, slack: number): number {
  const off = turn(held, yaw);
  return off - clamp(off, -slack, slack);
}

/** What a fix says about the player's movement. */
export type Motion = Pick<GeolocationCoordinates, 'heading' | 'speed'>;

/** The speed of a fix; infinite if the device doesn't know it (null or below 0), since the player may be walking. */
const paceOf = ({ speed }: Motion): number => (speed !== null && speed >= 0 ? speed : Infinity);

/** The direction of travel that the fix itself reports, in radians. It counts only from `minSpeedMs` on. */
export const toldHeading = ({ heading, speed }: Motion, minSpeedMs: number): number | undefined =>
  (speed ?? 0) >= minSpeedMs && heading !== null && heading >= 0 ? heading * RADIANS : undefined;

export interface TravelLimits {
  /** The lowest speed, in m/s, at which the fix's own heading counts. */
  minSpeedMs: number;
  /** The distance in metres over which the direction is measured when the fix has no heading. */
  minMoveM: number;
  /** How far each fix turns the direction towards the measured one, from 0 to 1. */
  smooth: number;
}

/** In m/s: a resting phone may seem to move this fast. */
const RESTING = 0.3;
/**
 * The largest difference, in radians, between two headings in a row that count. Between houses, a resting phone may
 * seem to walk, but in another direction each time.
 */
const SAME_WAY = 45 * RADIANS;

/** Tracks the direction of travel from one fix to the next. */
export class Travel {
  private from: GeoPoint | undefined;
  /** Radians clockwise from north; may go beyond a full turn. */
  private direction: number | undefined;
  /** The last heading that a fix of this walk reported, in radians. */
  private heading: number | undefined;

  constructor(private readonly limits: TravelLimits) {}

  /** The smoothed direction after this fix, in radians; undefined if the fix gives none. */
  follow(motion: Motion, at: GeoPoint): number | undefined {
    const measured = this.measure(motion, at);
    if (measured === undefined) return undefined;
    const before = this.direction ?? measured;
    this.direction = before + turn(before, measured) * this.limits.smooth;
    return this.direction;
  }

  private measure(motion: Motion, at: GeoPoint): number | undefined {
    const { minSpeedMs, minMoveM } = this.limits;
    const { from, heading: last } = this;
    const pace = paceOf(motion);
    // Many phones report their heading only now and then: the last one holds until the player stops.
    if (pace < minSpeedMs) this.heading = undefined;
    if (pace <= RESTING) return undefined;
    const heading = toldHeading(motion, minSpeedMs);
    if (heading !== undefined) {
      this.from = at;
      this.heading = heading;
      return last !== undefined && Math.abs(turn(last, heading)) < SAME_WAY ? heading : undefined;
    }
    if (from && flatDistance(at, from) < minMoveM) return undefined;
    this.from = at;
    return from && Math.atan2(mercX(at.lon) - mercX(from.lon), mercY(at.lat) - mercY(from.lat));
  }
}
