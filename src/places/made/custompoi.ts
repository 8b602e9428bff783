import { request } from '../../foundation/client/api';
import { CONFIG } from '../../foundation/config/config';
import { announce } from '../../foundation/events';
import { asText, isRecord, storedRecord } from '../../foundation/stored';
import { LOCALE } from '../../foundation/text/strings';
import { utcDate } from '../../game/player/daily';
import type { Unplaced, SharedPlace } from '../types';

declare module '../../foundation/events' {
  interface AppEvents {
    /** The places that the game server shares have arrived. */
    'kestrine:custompoi': undefined;
  }
}

/** One row of the server's answer: a notice, which may hang at several spots. */
interface Notice {
  /** The period in which the notice is shown, in milliseconds since 1970; NaN for no bound. */
  from: number;
  to: number;
  spots: Unplaced<SharedPlace>[];
}

/** The date of the visit by spot. */
type VisitLog = Record<string, string>;

type Visited = Pick<SharedPlace, 'visit' | 'once'>;

/** From the server's last answer; undefined before the first. */
let notices: Notice[] | undefined;

export const enabled = (): boolean => CONFIG.poi.custom.enabled;

/** Fetches the shared places; true when they are there. Load the game's texts first: they set the notices' language. */
export async function load(): Promise<boolean> {
  if (!enabled()) return false;
  const answer = await request('customPoi');
  if (answer?.status === 304) return notices !== undefined;
  if (answer?.status !== 200) return false;
  const rows = isRecord(answer.data) ? answer.data.pois : undefined;
  notices = Array.isArray(rows) ? rows.filter(isRecord).map(readNotice) : [];
  announce('kestrine:custompoi');
  return true;
}

const readNotice = (row: Record<string, unknown>): Notice => ({
  from: Date.parse(asText(row.valid_from)),
  to: Date.parse(asText(row.valid_to)),
  spots: readSpots(row),
});

/** The spots of a notice; none without a title in the game's language, since a foreign notice is no use to players. */
function readSpots(row: Record<string, unknown>): Unplaced<SharedPlace>[] {
  const key = asText(row.key);
  const name = inLanguage(row.title);
  if (key === '' || name === '' || !Array.isArray(row.coordinates)) return [];
  return row.coordinates.flatMap((coordinate: unknown, i): Unplaced<SharedPlace>[] => {
    const lon = degrees(coordinate, 'lon');
    const lat = degrees(coordinate, 'lat');
    if (!Number.isFinite(lon) || !Number.isFinite(lat)) return [];
    return [
      {
        type: 'custom',
        key: `${key}#${i}`,
        // By position, not by index, so that the log of visits stays right when another spot leaves the list.
        visit: `${key}@${lat.toFixed(6)},${lon.toFixed(6)}`,
        name,
        kind: asText(row.kind) || CONFIG.poi.custom.kind,
        desc: inLanguage(row.description),
        rewardText: inLanguage(row.reward_text),
        reward: Math.max(0, Math.round(Number(row.reward) || 0)),
        once: row.reward_once === true,
        icon: asText(row.icon) || undefined,
        cover: asText(row.cover) || undefined,
        lon,
        lat,
      },
    ];
  });
}

const inLanguage = (texts: unknown): string => (isRecord(texts) ? asText(texts[LOCALE]) : '');

/** Editors may write a number as text. An empty text is no number. */
function degrees(coordinate: unknown, axis: 'lon' | 'lat'): number {
  const value = isRecord(coordinate) ? coordinate[axis] : undefined;
  return typeof value === 'number' ? value : Number(asText(value).trim() || NaN);
}

/** The spots of the notices that hang now. */
export function points(now = Date.now()): Unplaced<SharedPlace>[] {
  // A missing bound is NaN, and every comparison with it is false.
  return (notices ?? []).filter(({ from, to }) => !(now < from || now >= to)).flatMap(({ spots }) => spots);
}

/** The kind whose pictures a notice gets: editors may write any, and one without pictures gets the default ones. */
const pictureOf = (kind: string): string =>
  Object.values(CONFIG.poi.types).some(({ on, icon }) => on && icon === `${kind}.png`) ? kind : CONFIG.poi.custom.kind;

export const iconUrl = ({ icon, kind }: Pick<SharedPlace, 'icon' | 'kind'>): string =>
  icon ?? `icons/poi/${pictureOf(kind)}.png`;

export const coverUrl = ({ cover, kind }: Pick<SharedPlace, 'cover' | 'kind'>): string =>
  cover ?? `${CONFIG.poi.coverDir}${pictureOf(kind)}${CONFIG.poi.coverExt}`;

const readLog = (stored: unknown): VisitLog | undefined => (isRecord(stored) ? (stored as VisitLog) : undefined);

const daily = storedRecord({ name: 'poivisit', read: readLog });
const oneTime = storedRecord({ name: 'poionce', read: readLog });

/** Whether the player has had the reward: today, or ever when it is given once. */
export function atvettem({ visit, once }: Visited, now = Date.now()): boolean {
  return once ? oneTime.get()?.[visit] !== undefined : daily.get()?.[visit] === utcDate(now);
}

/** Notes that the player took the reward. */
export function jegyezd({ visit, once }: Visited, now = Date.now()): void {
  const today = utcDate(now);
  if (once) {
    oneTime.set({ ...oneTime.get(), [visit]: today });
    return;
  }
  // Older dates are dropped, so that the device keeps no record of where the player went.
  const ofToday = Object.entries(daily.get() ?? {}).filter(([, date]) => date === today);
  daily.set({ ...Object.fromEntries(ofToday), [visit]: today });
}
