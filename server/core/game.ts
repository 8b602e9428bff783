import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { JWTVerifyGetKey } from 'jose';
import type { Attempts } from './attempts';
import type { Database, Table } from './database';

export interface Settings {
  /** The folder of the data file and the outbox; without one everything lives in memory. */
  dataFolder?: string;
  /** The sender of the mails, as `Kestrine <game@example.org>`; without it, mails stay in the outbox. */
  mailFrom?: string;
  /** New accounts must follow the mailed link before they can sign in. */
  confirmEmail: boolean;
  /** Where the game's page is served: mailed links point there. */
  pageUrl: string;
  /** Accepts the client's own clock for the blessing and adds the routes for tests. */
  testMode: boolean;
  /** The audiences that identity tokens must carry, separated by commas; without any, the provider isn't offered. */
  googleClientId?: string;
  appleClientId?: string;
  /** The proxies that players come through: addresses or networks, separated by commas. */
  proxy?: string;
  /** The secret that signs map addresses; without it they aren't signed. */
  mapSecret?: string;
  /** The origin of the weather service; without one the server invents the weather. */
  weatherUrl?: string;
}

export type Provider = 'google' | 'apple';
export type ProviderKeys = Record<Provider, JWTVerifyGetKey>;

export interface Player {
  id: string;
  name: string;
  lang: string;
}

export interface Mail {
  to: string;
  subject: string;
  text: string;
}

/** What every part of the server works with. */
export interface Game {
  db: Database;
  settings: Settings;
  /** Where the keys that signed an identity token are looked up. */
  providerKeys: ProviderKeys;
  /** Milliseconds since 1970: the only clock that the game's rules go by. */
  now(): number;
  /** Sends the mail once the data that it tells of is stored. */
  mail(mail: Mail): void;
  /** Limits how often anybody may do the same thing. */
  attempts: Attempts;
  /** The signed-in player, or a refusal with 401 (403 for a disabled account). */
  requirePlayer(request: FastifyRequest): Player;
  /**
   * The signed-in player, or undefined for a request without a token. An invalid token is refused, so that the device
   * renews it.
   */
  findPlayer(request: FastifyRequest): Player | undefined;
  /**
   * Functions that parts of the server add. They are called when an account gets another name, in the same transaction.
   */
  onRename: ((player: Player, oldName: string) => void)[];
  /** Called when a player signs out on a device, which must get no more notifications for this account. */
  onSignOut: ((player: Player, deviceId: string) => void)[];
}

/** Adds the routes of one part of the game. */
export type Routes = (app: FastifyInstance, game: Game) => void;

/** One part of the server: the tables that it keeps and the routes that it answers. */
export interface ServerPart {
  tables: readonly Table[];
  routes: Routes;
}
