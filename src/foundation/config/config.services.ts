import { appleWebProba } from './appleweb';
import type { EnemyId } from './config.enemypool';
import { PATHS } from './config.paths';
import { DEPLOYMENT } from './deployment';
import { originFrom } from './switches';
import type { Range } from './types';

export const LOCALES = ['hu', 'en', 'cs', 'de', 'es', 'fr', 'it', 'pl', 'sk'] as const;
export type Locale = (typeof LOCALES)[number];

const names: Record<Locale, string> = {
  hu: 'Magyar',
  en: 'English',
  cs: 'Čeština',
  de: 'Deutsch',
  es: 'Español',
  fr: 'Français',
  it: 'Italiano',
  pl: 'Polski',
  sk: 'Slovenčina',
};

/** `locales` are in the order of the language picker. */
export const I18N = { dir: 'i18n/', locales: LOCALES as readonly Locale[], names };

// prettier-ignore
const warmup: (EnemyId | '_default')[] = [
  '_default', 'assassin', 'bandit', 'burglar', 'cultist', 'darkMage', 'fallenKnight', 'ghost', 'ghoul', 'giantRat',
  'highwayman', 'mercenary', 'necromancer', 'pickpocket', 'skeleton', 'spy', 'thief', 'undead', 'vampire', 'wraith',
  'zombie',
];

export const MODELS = {
  cdn: DEPLOYMENT.modelsUrl,
  downloadParallel: 3,
  downloadGiveUp: 4,
  preload: true,
  /** How many models may wait to be fetched. More than `warmup` has, which leaves room for the enemies nearby. */
  preloadMax: 32,
  preloadPauseMs: 600,
  memory: 3,
  waitMs: 20_000,
  retryMissMs: 30_000,
  fallback: '_default',
  warmup,
};

/** A section of a recording in seconds, with an optional gain of its own. */
export type AudioClip = readonly [start: number, end: number, gain?: number];

export const AUDIO = {
  enabled: true,
  dir: 'audio/',
  music: {
    ambient: ['ambient.mp3', 'ambient_2.mp3', 'ambient_3.mp3'],
    battle: 'battle.mp3',
    bar: 'bar-ambient.mp3',
    volume: 0.45,
    fadeMs: 900,
  },
  sfx: {
    volume: 0.7,
    gain: { go: 3.5, lepes: 3, csobban: 1.4, orso: 2 } as Record<string, number>,
    /** While one of `sounds` plays, the music falls to `level`. */
    duck: { level: 0.3, attackMs: 60, releaseMs: 600, sounds: ['go', 'ko', 'win', 'lose', 'find'] },
    files: {
      spark: ['spark1.mp3', 'spark2.mp3', 'spark3.mp3', 'spark4.mp3'],
      go: 'go.mp3',
      ko: 'ko.mp3',
      win: 'win.mp3',
      lose: 'lose.mp3',
      kocka: 'dice.mp3',
      lap: 'card_flip.mp3',
      keveres: 'card_shuffle.mp3',
      pickup: 'pickup.mp3',
      lepes: 'steps.mp3',
      csobban: 'fishing-splash.mp3',
      orso: 'fishing-reel.mp3',
    } as Record<string, string | string[]>,
    clips: {
      lepes: [
        [0, 0.3],
        [0.7, 1.0, 1.35],
      ],
      csobban: [
        [0.22, 0.95, 0.75],
        [0.22, 1.68],
      ],
    } as Record<string, AudioClip[]>,
    loops: { orso: [0.1, 1.1] } satisfies Record<string, Range>,
  },
};

/** Milliseconds of vibration, or a rhythm of vibration and pause that starts with vibration. */
export type VibrationPattern = number | number[];

export const HAPTICS = {
  enabled: true,
  web: {
    konnyu: 15,
    kozepes: 35,
    eros: 60,
    siker: [25, 70, 45],
    figyelem: [40, 60, 40],
    hiba: [60, 80, 60, 80, 90],
  } as Record<string, VibrationPattern>,
  dobbanas: [16, 320, 10],
  hosszu: {
    gyozelem: [150, 80, 150, 80, 150, 80, 400, 120, 1200],
    vereseg: [900, 150, 600, 150, 1000],
    reccsenes: [14, 70, 14, 70, 22, 90, 30, 90, 40],
    kidoles: [140, 60, 320],
  },
};

export const ERROR_REPORT = { enabled: true, maxPerSession: 10 };

// The maps that were known at the game's release, for a map host that keeps no list of its own.
const available = ['at', 'ba', 'hr', 'cz', 'gr', 'hu', 'pl', 'ro', 'rs', 'sk', 'si', 'ch'];
// prettier-ignore
const sizesMB: Partial<Record<string, number>> = {
  at: 365, ba: 103, hr: 113, cz: 392, gr: 171, hu: 125, pl: 905, ro: 186, rs: 118, sk: 124, si: 191, ch: 218,
};

export const MAPS = {
  baseUrl: originFrom('maps', DEPLOYMENT.mapsUrl),
  urlPattern: '{base}/{code}.map',
  available,
  sizesMB,
  discover: {
    enabled: true,
    okHours: 24,
    missMinutes: 30,
    // prettier-ignore
    codes: [
      'al', 'ad', 'at', 'by', 'be', 'ba', 'bg', 'hr', 'cy', 'cz', 'dk', 'ee', 'fi', 'fr', 'ge', 'de', 'gr', 'hu', 'is',
      'ie', 'it', 'xk', 'lv', 'li', 'lt', 'lu', 'mt', 'md', 'mc', 'me', 'nl', 'mk', 'no', 'pl', 'pt', 'ro', 'ru', 'sm',
      'rs', 'sk', 'si', 'es', 'se', 'ch', 'tr', 'ua', 'gb', 'ax', 'fo', 'gg', 'im', 'je',
    ],
  },
  countriesFile: 'data/countries.json',
  offerOnStart: true,
  offerOnBorderCross: true,
  update: { enabled: true, delayMs: 6000, recheckMin: 30 },
};

/** The address of the operator's own legal page, or of the game's if the operator has none. */
const legalPage = (page: 'terms' | 'privacy', code: Locale) =>
  DEPLOYMENT.siteUrl ? `${DEPLOYMENT.siteUrl}/${code}/${page}` : `?legal=${page}&lang=${code}`;

const legalPages = (page: 'terms' | 'privacy'): Partial<Record<Locale, string>> =>
  Object.fromEntries(LOCALES.map((code) => [code, legalPage(page, code)]));

export const LEGAL = {
  /** The day on which the terms took effect; accounts record the version they accepted. */
  termsVersion: '2026-10-09',
  termsUrl: legalPages('terms'),
  privacyUrl: legalPages('privacy'),
};

export const GOOGLE_LOGIN = { enabled: true, clientId: DEPLOYMENT.googleClientId };

export const APPLE_LOGIN = {
  enabled: true,
  web: typeof location !== 'undefined' && appleWebProba(),
  clientId: DEPLOYMENT.appleClientId,
  redirectURI: DEPLOYMENT.appleRedirect,
};

export const API = {
  enabled: true,
  baseUrl: originFrom('api', DEPLOYMENT.apiUrl),
  timeoutMs: 8000,
  paths: PATHS,
};

export const GAME_STATE = { enabled: true, refreshMinutes: 10, maxAgeHours: 12, sysmsgDelayMs: 2500 };

export const NOTIFY = { enabled: true, push: { enabled: true } };

export const SYNC = { enabled: true, everyMs: 15_000, page: 20, pushMax: 200, inboxMs: 60_000 };
