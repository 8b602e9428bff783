// Must be the first import: it moves stored values to their present keys before any module reads them.
import './store';
import { ENEMIES } from './config.enemies';
import { ENEMY_POOL, type QuizCategory } from './config.enemypool';
import { FISHING, HANDCAR, HARVEST, MAZE, WOODCUT } from './config.activities';
import { MARKET } from './config.market';
import * as play from './config.play';
import { CHRONICLE, GUARDS, MESSAGES, PROGRESS } from './config.progress';
import { QUESTS } from './config.quests';
import * as services from './config.services';
import * as view from './config.view';
import { DEPLOYMENT } from './deployment';

export interface QuizQuestion {
  q: string;
  /** Three answers. `c` is the index of the right one. */
  a: [string, string, string];
  c: number;
}

export type QuizBank = Partial<Record<QuizCategory, QuizQuestion[]>>;

/**
 * Every setting of the game. `enabled: false` turns a block's feature off; a key's ending names its unit.
 * Built once and then only read, except `quiz`: a language's questions are added when a quiz first needs them.
 */
export const CONFIG = {
  build: {
    stamp: DEPLOYMENT.stamp,
    version: DEPLOYMENT.version,
    /** The stamp without the century and the decade, small enough for the app stores. */
    number: Number(DEPLOYMENT.stamp.slice(3)) || 0,
  },
  /** "auto": the device's preferred languages decide; a code forces that language. */
  locale: 'auto' as 'auto' | services.Locale,
  i18n: services.I18N,
  fallbackLocale: 'en' as services.Locale,
  daytime: view.DAYTIME,
  weather: view.WEATHER,
  view: view.VIEW,
  layers: view.LAYERS,
  ui: view.UI,
  compass: view.COMPASS,
  moon: view.MOON,
  coins: play.COINS,
  elixir: play.ELIXIR,
  profile: play.PROFILE,
  enemyPool: ENEMY_POOL,
  enemies: ENEMIES,
  quests: QUESTS,
  maze: MAZE,
  fishing: FISHING,
  woodcut: WOODCUT,
  harvest: HARVEST,
  handcar: HANDCAR,
  quiz: {} as Partial<Record<services.Locale, QuizBank>>,
  market: MARKET,
  progress: PROGRESS,
  chronicle: CHRONICLE,
  messages: MESSAGES,
  guards: GUARDS,
  models: services.MODELS,
  audio: services.AUDIO,
  haptics: services.HAPTICS,
  poi: play.POI,
  forage: play.FORAGE,
  treasure: play.TREASURE,
  well: play.WELL,
  sundayBlessing: play.SUNDAY_BLESSING,
  missions: play.MISSIONS,
  vanished: play.VANISHED,
  place: view.PLACE,
  labels: view.LABELS,
  tiles: view.TILES,
  render: view.RENDER,
  introFog: view.INTRO_FOG,
  style: view.STYLE,
  errorReport: services.ERROR_REPORT,
  freeCompass: play.FREE_COMPASS,
  eagle: play.EAGLE,
  maps: services.MAPS,
  legal: services.LEGAL,
  googleLogin: services.GOOGLE_LOGIN,
  appleLogin: services.APPLE_LOGIN,
  api: services.API,
  gameState: services.GAME_STATE,
  notify: services.NOTIFY,
  sync: services.SYNC,
  marker: view.MARKER,
  geolocation: view.GEOLOCATION,
};
