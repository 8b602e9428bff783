import { hash, rng } from '../../src/foundation/rng';
import { sunPosition, sunTimes } from './sun';

const SLOT_SECONDS = 900;
const SLOTS = 36;
const EARTH_KM = 6371;

/** The air over one place at one moment. */
export interface Sky {
  /** 0 to 1. */
  cloud: number;
  /** Rain, or snow as water, in millimetres per hour. */
  wet: number;
  /** Rain or snow falls in short bursts, not evenly. */
  showery: boolean;
  thunder: boolean;
  fog: boolean;
  /** °C */
  temperature: number;
  /** km/h */
  wind: number;
}

/** A value that may be unknown, which is then null. */
type Known = number | null;

/** In the format of the weather service, which the game reads. */
export interface Forecast {
  current: {
    weather_code: number;
    cloud_cover: Known;
    precipitation: Known;
    temperature_2m: Known;
    wind_speed_10m: Known;
    interval: Known;
  };
  minutely_15: { time: Known[]; weather_code: Known[]; precipitation: Known[] };
  daily: { sunrise: Known[]; sunset: Known[] };
}

const clamp = (value: number, low = 0, high = 1) => Math.max(low, Math.min(high, value));
const between = (value: number, from: number, to: number) => clamp((value - from) / (to - from));
const smooth = (x: number) => x * x * (3 - 2 * x);
const mix = (a: number, b: number, share: number) => a + (b - a) * share;
const round = (value: number, decimals: number) => Number(value.toFixed(decimals));

/** Smooth noise in three dimensions, with values from 0 to 1, mostly near the middle. */
function pattern(name: string, x: number, y: number, z: number): number {
  const [left, top, front] = [Math.floor(x), Math.floor(y), Math.floor(z)];
  const knot = (i: number, j: number, k: number) => rng(hash(`${name} ${left + i} ${top + j} ${front + k}`))();
  const [across, down, deep] = [smooth(x - left), smooth(y - top), smooth(z - front)];
  const row = (j: number, k: number) => mix(knot(0, j, k), knot(1, j, k), across);
  return mix(mix(row(0, 0), row(1, 0), down), mix(row(0, 1), row(1, 1), down), deep);
}

/** One trait of the air, in patches of `size` km that travel east at some 40 km/h and slowly change on their way. */
function drifting(name: string, size: number, at: number, lat: number, lon: number): number {
  const hours = at / 3600;
  const phi = (lat * Math.PI) / 180;
  const lambda = (lon * Math.PI) / 180 - (hours * 40) / EARTH_KM;
  const scale = EARTH_KM / size;
  return pattern(
    name,
    Math.cos(phi) * Math.cos(lambda) * scale,
    Math.cos(phi) * Math.sin(lambda) * scale,
    Math.sin(phi) * scale + (hours * 8) / size,
  );
}

/** Around -1 in the coldest weeks, +1 in the warmest, which come a month after the longest days. */
function season(at: number, lat: number): number {
  return (sunPosition(at - 30 * 86_400).declination / 23.44) * Math.sign(lat);
}

/** The weather over a place at a moment (unix seconds); always the same for the same place and moment. */
export function skyAt(at: number, lat: number, lon: number): Sky {
  const hour = (((at / 3600 + lon / 15) % 24) + 24) % 24;
  const summer = season(at, lat);
  const polar = Math.abs(Math.sin((lat * Math.PI) / 180));

  const front = drifting('front', 900, at, lat, lon);
  const burst = drifting('shower', 70, at, lat, lon);
  const airMass = drifting('air', 2500, at, lat, lon);

  const cloud = clamp(between(front, 0.3, 0.6) + (burst - 0.5) * 0.4);
  const warmth = Math.cos(((hour - 15) / 24) * 2 * Math.PI);
  const dry =
    27 - 30 * polar ** 2 + 15 * polar * summer + (airMass - 0.5) * mix(4, 22, polar) + warmth * mix(5.5, 2, cloud);

  const showery = dry > 14;
  // In cool air it rains for hours with pauses; in warm air there are short, heavy showers, mostly in the afternoon.
  const rain = showery
    ? (between(front, 0.54, 0.82) * between(burst + warmth * 0.1, 0.55, 0.9)) ** 1.5 * 18
    : (between(front, 0.61, 0.92) * between(burst, 0.2, 0.8)) ** 1.5 * 6;
  const wet = rain < 0.1 ? 0 : rain;
  const temperature = dry - Math.min(4, wet);
  const wind = 3 + drifting('wind', 500, at, lat, lon) * 22 + between(front, 0.55, 0.85) * 18 + warmth * 2;

  const misty = drifting('mist', 300, at, lat, lon) - summer * 0.12;
  return {
    cloud: wet > 0 ? Math.max(cloud, 0.75) : cloud,
    wet,
    showery,
    thunder: showery && wet > 3 && dry > 18 && hour > 12,
    fog: wet === 0 && wind < 17 && hour > 3 && hour < 9.5 && misty > 0.56,
    temperature,
    wind,
  };
}

/** The light, moderate and heavy grade of each kind, as the WMO numbers them. */
const GRADES = {
  drizzle: [51, 53, 55],
  rain: [61, 63, 65],
  showers: [80, 81, 82],
  snow: [71, 73, 75],
  snowShowers: [85, 86, 86],
} as const;

/** The WMO weather code of a sky. */
export function weatherCode({ cloud, wet, showery, thunder, fog, temperature }: Sky): number {
  if (wet > 0) {
    const freezing = temperature <= 0.5;
    if (thunder && !freezing) return 95;
    if (!freezing && !showery && wet < 0.5) return GRADES.drizzle[wet < 0.2 ? 0 : wet < 0.35 ? 1 : 2];
    const grade = wet < 2.5 ? 0 : wet < 7.5 ? 1 : 2;
    if (freezing) return GRADES[showery ? 'snowShowers' : 'snow'][grade];
    return GRADES[showery ? 'showers' : 'rain'][grade];
  }
  if (fog) return temperature < 0 ? 48 : 45;
  return cloud < 0.15 ? 0 : cloud < 0.4 ? 1 : cloud < 0.8 ? 2 : 3;
}

/**
 * An invented forecast: the weather now, the next nine hours in steps of 15 minutes, and today's sunrise and sunset.
 */
export function inventForecast(now: number, lat: number, lon: number): Forecast {
  const first = Math.floor(now / SLOT_SECONDS) * SLOT_SECONDS;
  const time = Array.from({ length: SLOTS }, (_, slot) => first + slot * SLOT_SECONDS);
  const skies = time.map((at) => skyAt(at, lat, lon));
  const fallen = (sky: Sky) => round((sky.wet * SLOT_SECONDS) / 3600, 2);
  const current = skyAt(first, lat, lon);
  const { sunrise, sunset } = sunTimes(now, lat, lon);
  return {
    current: {
      weather_code: weatherCode(current),
      cloud_cover: Math.round(current.cloud * 100),
      precipitation: fallen(current),
      temperature_2m: round(current.temperature, 1),
      wind_speed_10m: round(current.wind, 1),
      interval: SLOT_SECONDS,
    },
    minutely_15: { time, weather_code: skies.map(weatherCode), precipitation: skies.map(fallen) },
    daily: { sunrise: [sunrise], sunset: [sunset] },
  };
}
