/** What travels between the game and its server: one set of types for both ends. */

/** The refusals that the game tells apart. */
export type ApiErrorCode =
  | 'account_disabled'
  | 'session_replaced'
  | 'invalid_credentials'
  | 'validation_failed'
  | 'email_unverified'
  | 'too_many_attempts'
  | 'too_many_registrations'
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
    /** Messages by request field, to be shown beside it. */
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
  /** Absent on a server that confirms no addresses. */
  email_verified?: boolean;
  /** False when the account was made with a provider and has no password. */
  password?: boolean;
  google?: boolean;
  apple?: boolean;
  lang?: string;
  /** On the demonstration account: where its play begins. */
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
  a: number;
  b: number;
  token: string;
}

export interface LeaderboardRow {
  rank: number;
  name: string;
  /** Places held. */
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

export interface OwnedPlace {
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

export interface GuardsReport extends PlaceReport {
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
