import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { Database } from './database';

export interface Settings {
  /** The folder of the data file and the outbox; without one everything lives in memory. */
  dataFolder?: string;
  /** New accounts must follow the mailed link before they can sign in. */
  confirmEmail: boolean;
  /** Where the game's page is served: mailed links point there. */
  pageUrl: string;
  /** Accepts the client's own clock for the blessing and opens the control door. */
  testMode: boolean;
  /** The audiences that identity tokens must carry; without one the provider isn't offered. */
  googleClientId?: string;
  appleClientId?: string;
  /** Signs map addresses with this secret; without one they go unsigned. */
  mapSecret?: string;
}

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
  /** Milliseconds since 1970; the only clock of the rules. */
  now(): number;
  mail(mail: Mail): void;
  /** The signed-in player, or a refusal with 401 (403 for a disabled account). */
  requirePlayer(request: FastifyRequest): Player;
  /** The signed-in player, if the request carries a valid token. */
  findPlayer(request: FastifyRequest): Player | undefined;
}

/** Adds the routes of one part of the game. */
export type Routes = (app: FastifyInstance, game: Game) => void;
