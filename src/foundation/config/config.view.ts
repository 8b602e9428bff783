import type { Daypart, Season } from './types';
import { DEPLOYMENT } from './deployment';

export const DAYTIME = { dayStartHour: 6, dayEndHour: 18, checkSeconds: 60 };

/** The request to the weather service, which counts more than ten variables as several requests. These are nine. */
export const FORECAST =
  '/v1/forecast' +
  '?latitude={lat}&longitude={lon}' +
  '&current=weather_code,cloud_cover,precipitation,temperature_2m,wind_speed_10m' +
  '&minutely_15=weather_code,precipitation&forecast_minutely_15=36' +
  '&daily=sunrise,sunset&timeformat=unixtime&timezone=auto&forecast_days=1';

export const WEATHER = {
  enabled: true,
  url: DEPLOYMENT.weatherUrl + FORECAST,
  /** Whether to ask through the game server, which shares one answer among neighbours. */
  server: true,
  refreshHours: 6,
  maxDistanceKm: 25,
  timeoutMs: 6000,
  retryMinutes: 10,
  noFixSeconds: 15,
  duskMinutes: 45,
  precipitation: true,
  lightning: true,
  maxParticles: 900,
};

export const VIEW = {
  headingUp: { enabled: true, minSpeedMs: 0.6, minMoveM: 10, smooth: 0.3, resumeMs: 8000 },
  followResumeMs: 8000,
  minZoom: 15,
  maxZoom: 19,
  labelZoom: 16,
  labelMinorZoom: 17,
  startZoom: 17,
  labelHysteresis: 0.05,
  pitchDeg: 42,
  minPitchDeg: 12,
  maxPitchDeg: 88,
  fovDeg: 55,
};

/** Feature groups that are never built into display tiles. */
export const LAYERS = { hidden: ['poi', 'buildings'] };

export const UI = {
  featureInfo: false,
  zoomButtons: true,
  statusErrors: true,
  menuButton: true,
  popupEmbers: {
    enabled: true,
    /** Sparks per square pixel of the window. Their number stays between `min` and `max`. */
    density: 0.0006,
    min: 40,
    max: 130,
    minR: 0.38,
    maxR: 1.45,
    minSpeed: 26,
    maxSpeed: 74,
    minLife: 2.2,
    maxLife: 5.5,
    wind: 26,
    alpha: 1,
  },
};

export const COMPASS = { enabled: true, autoStart: true, followOnStart: false };

const moonlit: Daypart[] = ['dusk', 'night'];

export const MOON = {
  show: true,
  image: 'icons/sky/moon.webp',
  dayparts: moonlit,
  azimuth: 320,
  elevation: 6,
  size: 0.075,
};

/** The name of the nearest settlement: the one with the smallest distance divided by its weight. */
export const PLACE = {
  enabled: true,
  zoom: 12,
  radiusKm: 8,
  fallbackZoom: 9,
  fallbackRadiusKm: 60,
  minMoveM: 200,
  weights: {
    city: 4,
    municipality: 3,
    town: 3,
    borough: 2,
    village: 2,
    suburb: 1,
    quarter: 0.8,
    neighbourhood: 0.7,
    hamlet: 0.8,
    locality: 0.4,
    isolated_dwelling: 0.4,
    farm: 0.4,
  } as Record<string, number>,
};

export const LABELS = {
  groups: ['roads'],
  maxPerTile: 14,
  maxPerTileMinor: 60,
  dedupePx: 260,
  maxScreens: 3,
  // prettier-ignore
  minorRoads: [
    'residential', 'living-street', 'unclassified', 'service', 'pedestrian', 'footway', 'path', 'steps', 'cycleway',
    'track', 'bridleway', 'corridor', 'road', 'busway', 'construction', 'alley',
  ],
};

export const TILES = {
  viewRadiusScreens: 1.1,
  aheadScreens: 0.6,
  maxTiles: 32,
  keepFactor: 2.2,
  maxRecords: 70,
  parallel: 3,
  updateMs: 150,
  staleMaxMs: 6000,
  buildBudgetMs: 6,
  movingBuildGapMs: 120,
  wideMax: 1.6,
  /** `start` and `full` are shares of the covered radius, which counts as at least `minScreens`. */
  fog: { start: 0.25, full: 0.95, minScreens: 0.45, inMs: 300, outMs: 900, weather: 0.6 },
};

export const RENDER = { movingScale: 0.6, idleMs: 250, shadowEvery: 3 };

export const INTRO_FOG = { enabled: true, readyScreens: 0.8, minMs: 1200, maxMs: 6000, fadeMs: 2600 };

export interface SeasonalTheme extends Season {
  theme: string;
}

const seasons: Record<string, SeasonalTheme> = {
  winter: { theme: 'themes/winter.css', from: '12-01', to: '02-29' },
};

/** Countries where the dates of `seasons` lie half a year later. */
const southern = ['aq', 'ar', 'au', 'cl', 'fk', 'gs', 'hm', 'ls', 'nf', 'nz', 'sz', 'tf', 'uy', 'za'];

/** Countries without `seasons`: their centre lies in the tropics or within a degree of them, where snow is as rare. */
// prettier-ignore
const tropical = [
  'ae', 'ag', 'ai', 'ao', 'as', 'aw', 'bb', 'bd', 'bf', 'bi', 'bj', 'bl', 'bn', 'bo', 'bq', 'br', 'bs', 'bw', 'bz',
  'cc', 'cd', 'cf', 'cg', 'ci', 'ck', 'cm', 'co', 'cr', 'cu', 'cv', 'cw', 'cx', 'dj', 'dm', 'do', 'ec', 'eh', 'er',
  'et', 'fj', 'fm', 'ga', 'gd', 'gh', 'gm', 'gn', 'gq', 'gt', 'gu', 'gw', 'gy', 'hk', 'hn', 'ht', 'id', 'in', 'io',
  'jm', 'ke', 'kh', 'ki', 'km', 'kn', 'ky', 'la', 'lc', 'lk', 'lr', 'mf', 'mg', 'mh', 'ml', 'mm', 'mo', 'mp', 'mr',
  'ms', 'mu', 'mv', 'mw', 'mx', 'my', 'mz', 'na', 'nc', 'ne', 'ng', 'ni', 'nr', 'nu', 'om', 'pa', 'pe', 'pf', 'pg',
  'ph', 'pn', 'pr', 'pw', 'py', 'rw', 'sa', 'sb', 'sc', 'sd', 'sg', 'sh', 'sl', 'sn', 'so', 'sr', 'ss', 'st', 'sv',
  'sx', 'tc', 'td', 'tg', 'th', 'tk', 'tl', 'to', 'tt', 'tv', 'tw', 'tz', 'ug', 'vc', 've', 'vg', 'vi', 'vn', 'vu',
  'wf', 'ws', 'ye', 'zm', 'zw',
];

export const STYLE = { theme: 'themes/medieval.css', seasons, southern, tropical };

export const MARKER = {
  image: 'icons/marker.png',
  accuracyCircle: false,
  /** `warn` and `low` are fractions of full health. */
  health: { show: true, warn: 0.5, low: 0.25 },
};

export const GEOLOCATION = {
  watch: true,
  screenTimeoutMs: 35_000,
  noAnswerMs: 30_000,
  /** No `timeout`: in Chrome it runs while the player is asked for permission, so a late consent would be lost. */
  first: { enableHighAccuracy: true, maximumAge: 30_000 },
  watchOptions: { enableHighAccuracy: true, timeout: 30_000, maximumAge: 5000 },
  inaccurate: { meters: 500, waitMs: 15_000 },
  /**
   * Keeps noise from moving the marker: it only follows a fix that is farther off than the fix's own accuracy, taken as
   * at least `minMoveM` and at most `maxHoldM`.
   */
  fix: {
    enabled: true,
    minMoveM: 5,
    moveFactor: 1,
    maxHoldM: 25,
    worseFactor: 2,
    worseAllowM: 10,
    staleMs: 20_000,
  },
};
