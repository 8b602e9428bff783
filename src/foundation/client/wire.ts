/** The types of the data that the game and its server exchange. Both use this file. */

/** The refusals that the game tells apart. */
export type ApiErrorCode =
  | 'account_disabled'
  | 'session_replaced'
  | 'invalid_credentials'
  | 'validation_failed'
  | 'email_unverified'
  | 'too_many_attempts'
  | 'too_many_registrations'
  | 'too_many_mails'
  | 'captcha_failed'
  | 'already_exists'
  | 'wrong_password'
  | 'google_required'
  | 'apple_required'
  | 'google_invalid'
  | 'apple_invalid'
  | 'google_other'
  | 'apple_other'
  | 'apple_no_email'
  | 'not_ready'
  | 'token_used'
  | 'token_expired'
  | 'email_changed'
  | 'unauthorized'
  | 'forbidden'
  | 'not_found'
  | 'server_error';

export interface ApiErrorBody {
  error?: {
    code?: string;
    /** Messages by request field, each to be shown beside its field. */
    fields?: Record<string, string>;
    /** Seconds until another attempt is accepted. */
    retry_after?: number;
    reason?: string;
  };
}

export interface SessionUser {
  id: string;
  name: string;
  email?: string;
  /** False while the address waits to be confirmed. */
  email_verified?: boolean;
  /** The previous address while a changed one waits to be confirmed. It still gets password links and news. */
  old_email?: string;
  /** False if the account was made with a provider and has no password. */
  password?: boolean;
  google?: boolean;
  apple?: boolean;
  lang?: string;
  /** Only on the demonstration account: where its game begins. */
  demo?: { lat: number; lon: number; country: string };
}

export interface TokenAnswer {
  tokens: {
    access_token: string;
    refresh_token: string;
    /** Seconds. */
    expires_in?: number;
    refresh_expires_at?: string;
  };
  user?: SessionUser;
}

export interface CaptchaQuestion {
  enabled: boolean;
  /** The player must add up `a` and `b`. */
  a: number;
  b: number;
  token: string;
}

export interface LeaderboardRow {
  rank: number;
  name: string;
  /** Number of places held. */
  n: number;
  me?: boolean;
}

export interface LeaderboardAnswer {
  country: string;
  players: number;
  places: number;
  top: LeaderboardRow[];
  me?: LeaderboardRow;
  disabled?: boolean;
}

export interface PlaceWithOwner {
  key: string;
  owner: string;
  owned_since: string;
  claims: number;
  lon: number;
  lat: number;
}

export interface PlaceGuards {
  active: boolean;
  n: number;
  until: string | null;
}

export interface PlaceState {
  key: string;
  guards: PlaceGuards;
}

/** A place as it is reported to the server. */
export interface PlaceReport {
  key: string;
  type: string;
  name: string;
  lon: number;
  lat: number;
}

export interface GuardsReport extends HeldPlace {
  claims: number;
  n: number;
  until: string | null;
}

export interface SiegeReport extends PlaceReport {
  kind: string;
}

export interface NotifyPrefs {
  email: boolean;
  push: boolean;
  push_available: boolean;
}

export interface DeviceRegistration {
  device_id: string;
  platform: string;
  app_version: string;
  push_token: string;
}

export interface Garrison {
  /** Number of mercenaries. */
  n: number;
  /** Milliseconds since 1970. */
  until: number;
  /** When mercenaries were last posted here. */
  at?: number;
}

export interface GuardsBundle {
  /** Hired mercenary-days that guard nothing yet. */
  pool: number;
  places: Record<string, Garrison>;
  /** Mercenary-days ever hired and ever posted; the pool is the difference. */
  hired?: number;
  spent?: number;
}

/** A time at which the player was in the game, and the player's local date then. */
export interface Visit {
  day: string;
  at: number;
}

/** The player's streak of daily gifts. */
export interface Streak {
  /** The UTC date of the last gift. */
  last: string;
  /** The day of the streak on which it was taken, from 1. */
  n: number;
  /** The last visit with which the player kept the streak. */
  came?: Visit;
}

/** Values that rise and fall. Only a comparison with `agreed` shows which side has changed one. */
export type Stocks = Pick<ProgressBundle, 'hp' | 'coins' | 'elixir'>;

/** The values of the player's game that are saved together, not row by row as the chronicle is. */
export interface ProgressBundle {
  xp: number;
  coins: number;
  hp: number;
  elixir: number;
  name: string;
  /** The UTC date of the last daily gift. */
  daily: string | null;
  /** Absent before the first gift. */
  streak?: Streak | undefined;
  deaths: number;
  guards: GuardsBundle;
  /** When the eagle's eye closes, in milliseconds since 1970; 0 for none. */
  eagle: number;
  /** The missions' own record; the larger revision wins. */
  missions?: { rev?: number };
  /** Only sent to the server: the values on which both sides last agreed. The device has changed those that differ. */
  agreed?: Partial<Stocks>;
  /** How often the player had started over when this game began. Absent if the server doesn't count this. */
  wipes?: number;
  /** Only sent to the server, which adds it to its sums and ignores the bundle's own coins, elixir and hired guards. */
  change?: SumsChange;
}

export interface ProgressAnswer extends ProgressBundle {
  seq: number;
  exists?: true;
  /** Absent if the server keeps no sums. */
  sums?: Sums;
  /** Set if the server doesn't know the change `told`, since its data were replaced by an older copy. */
  lost?: true;
}

/** The player has saved nothing yet, or has started over. */
export interface NoProgress {
  exists: false;
  seq: number;
  wipes?: number;
}

export interface WipeAnswer {
  /** How often the player has started over, this time included. */
  wipes: number;
}

/** Counters that only grow, by item. */
export interface InventorySnapshot {
  items: Record<string, number>;
  spent: Record<string, number>;
}

/**
 * Amounts that several devices may change at the same time, so that their changes are added up: the purse, the guards'
 * days and the bag.
 */
export interface Sums extends InventorySnapshot {
  purse: { coins: number; elixir: number; hired: number; spent: number };
}

/** What changed on a device since it last agreed with the server. */
export interface SumsChange {
  /** A change that is sent again, since no answer came, keeps its id, so that it counts only once. */
  id: string;
  /** Identifies one game on one device. The server records its changes under this id. */
  ledger: string;
  /** The id of the last change that the server has answered. */
  told?: string;
  from: Sums;
  to: Sums;
  /** Gift coins in the change, by occasion. Each counts once, since other devices may have received the same gift. */
  gifts: Record<string, number>;
}

export interface AvatarAnswer {
  avatar: { updated_at: string; builtin?: string; data_url?: string };
}

/** A row of the chronicle. Its time is sent to the server in milliseconds and received as ISO text. */
export interface ChronicleWireRow<Time = string> {
  id: string;
  key: string;
  type: string;
  name: string;
  lon: number | null;
  lat: number | null;
  kind: string;
  by: string;
  foe: string;
  quiz: string;
  won: string;
  from: string;
  at: Time;
}

export interface ChroniclePage {
  rows: ChronicleWireRow[];
  cursor: string;
  more: boolean;
}

/** A message. Its time is sent to the server in milliseconds and received as ISO text. */
export interface InboxWireRow<Time = string> {
  id: string;
  /** The id that the player's device gave the row before the server knew it. */
  cid?: string;
  at: Time;
  key: string;
  params: Record<string, string | number>;
  kind: string;
  lon: number | null;
  lat: number | null;
  read: boolean;
}

export interface InboxPage {
  rows: InboxWireRow[];
  cursor: string;
}

/** A place that the player holds. Its position is null while unknown. */
export interface HeldPlace extends Omit<PlaceReport, 'lon' | 'lat'> {
  lon: number | null;
  lat: number | null;
}

export interface ClaimAnswer {
  /** The claim came too late: another player has won the place since, or this player has given it up. */
  stale: boolean;
  place: { owner: string | null; owned_since: string | null };
}

export interface MineAnswer {
  results: { key: string; status: 'mine' | 'lost' | 'gone'; owner: string | null; since: string | null }[];
  /** Places that belong to the player on the server but weren't in the request. */
  extra: { key: string; since: string }[];
}

export type SundayClaimAnswer = { ok: true; coins: number } | { ok: false; reason: 'claimed' | 'closed' };

/** A notice that the game's editors have put on the map. */
export interface CustomPlaceRow {
  key: string;
  coordinates: { lon: number; lat: number }[];
  /** Texts by language. */
  title: Record<string, string>;
  description?: Record<string, string>;
  reward_text?: Record<string, string>;
  kind?: string;
  /** Data URLs. Without them, the pictures of the kind are used. */
  icon?: string;
  cover?: string;
  reward?: number;
  reward_once?: boolean;
  valid_from?: string;
  valid_to?: string;
}
