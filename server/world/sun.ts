const DAY = 86_400;
const J2000 = 946_728_000;
/** The sun's upper edge, lifted by the air, shows while its centre is this far below the horizon. */
const HORIZON = -0.833;

const sin = (degrees: number) => Math.sin((degrees * Math.PI) / 180);
const cos = (degrees: number) => Math.cos((degrees * Math.PI) / 180);
const toDegrees = (radians: number) => (radians * 180) / Math.PI;

/** The sun's declination at `at` (unix seconds), and how many seconds a sundial is then ahead of the clock. */
export function sunPosition(at: number): { declination: number; dialAhead: number } {
  const days = (at - J2000) / DAY;
  const meanLongitude = 280.46 + 0.9856474 * days;
  const anomaly = 357.528 + 0.9856003 * days;
  const longitude = meanLongitude + 1.915 * sin(anomaly) + 0.02 * sin(2 * anomaly);
  const tilt = 23.439 - 0.0000004 * days;
  const ascension = toDegrees(Math.atan2(cos(tilt) * sin(longitude), cos(longitude)));
  const ahead = meanLongitude - ascension;
  return {
    declination: toDegrees(Math.asin(sin(tilt) * sin(longitude))),
    dialAhead: (ahead - 360 * Math.round(ahead / 360)) * 240,
  };
}

/** Half of the daylight, in seconds: 0 in the polar night, half a day under the midnight sun. */
function halfDaylight(declination: number, lat: number): number {
  const reach = (sin(HORIZON) - sin(lat) * sin(declination)) / (cos(lat) * cos(declination));
  return toDegrees(Math.acos(Math.max(-1, Math.min(1, reach)))) * 240;
}

/** The time of sunrise (`side` -1) or sunset (+1) on the day of this mean noon, and half the length of the daylight. */
function crossing(meanNoon: number, lat: number, side: -1 | 1): { at: number; half: number } {
  let at = meanNoon;
  let half = 0;
  // The sun moves on between noon and evening, so each pass takes its position at a moment closer to the crossing.
  for (let pass = 0; pass < 4; pass++) {
    const { declination, dialAhead } = sunPosition(at);
    half = halfDaylight(declination, lat);
    at = meanNoon - dialAhead + side * half;
  }
  return { at, half };
}

/**
 * Sunrise and sunset of the local day around `now`, in unix seconds. Under the midnight sun they are the last
 * rising and the next setting, weeks apart; in the polar night both are the noon at which the sun comes nearest.
 */
export function sunTimes(now: number, lat: number, lon: number): { sunrise: number; sunset: number } {
  const offset = lon * 240;
  const meanNoon = (Math.floor((now + offset) / DAY) + 0.5) * DAY - offset;

  const find = (side: -1 | 1) => {
    let noon = meanNoon;
    let found = crossing(noon, lat, side);
    while (found.half >= DAY / 2) {
      noon += side * DAY;
      found = crossing(noon, lat, side);
    }
    return Math.round(found.at);
  };
  return { sunrise: find(-1), sunset: find(1) };
}
