import type { FastifyInstance } from 'fastify';
import { createApp } from './core/app';
import { openDatabase } from './core/database';
import type { Game, Settings } from './core/game';

export interface GameServer {
  app: FastifyInstance;
  game: Game;
}
