import cors from '@fastify/cors';
import Fastify, { type FastifyInstance } from 'fastify';
import { limitBodies, LONGEST_BODY } from './bodies';
import { isDiskFull, logFullDisk } from './disk';
import { readJson } from './json';
import { watchProxy } from './proxy';
import { queueUp } from './queue';
import { Refusal } from './refusal';
import { inTurn } from './turns';

/**
 * An HTTP server that answers as the game expects: pages of any origin may read its answers, and each refusal has a
 * code. Only addresses in `proxy` may say who a request comes from.
 */
export function createApp(proxy?: string): FastifyInstance {
  const app = Fastify({
    logger: false,
    // Only the proxy's header may name the player's address: with an invented one, anybody could get round every limit.
    trustProxy: proxy ?? false,
    // With strict numbers "1e999" would pass as Infinity: the bounds are then checked for finite numbers only.
    ajv: { customOptions: { allowUnionTypes: true, strictNumbers: false } },
    bodyLimit: LONGEST_BODY,
    forceCloseConnections: true,
  });
  app.addHook('onRequest', (_request, reply, next) => queueUp(reply.raw, next));
  limitBodies(app);
  app.addHook('preValidation', (request, _reply, next) => inTurn(request, next));
  readJson(app);
  if (proxy) watchProxy(app);
  void app.register(cors, {
    origin: true,
    methods: ['GET', 'HEAD', 'POST', 'PUT', 'PATCH', 'DELETE', 'OPTIONS'],
    allowedHeaders: ['Authorization', 'Content-Type', 'Accept', 'Range'],
    exposedHeaders: ['Content-Range', 'Content-Length'],
    maxAge: 600,
  });

  app.addHook('onRequest', async (_request, reply) => {
    // Many answers are private to one player, and the others are soon out of date.
    reply.headers({ 'Cache-Control': 'no-store', 'X-Content-Type-Options': 'nosniff' });
  });

  app.setNotFoundHandler((_request, reply) => reply.code(404).send({ error: { code: 'not_found' } }));
  app.setErrorHandler((error: Error & { statusCode?: number; validation?: unknown }, _request, reply) => {
    if (error instanceof Refusal)
      return reply.code(error.status).send({ error: { code: error.code, ...error.details } });
    if (error.validation) return reply.code(422).send({ error: { code: 'validation_failed', reason: error.message } });
    if (error.statusCode && error.statusCode < 500) {
      return reply.code(error.statusCode).send({ error: { code: 'validation_failed', reason: error.message } });
    }
    if (isDiskFull(error)) {
      logFullDisk();
      return reply.code(503).send({ error: { code: 'server_error' } });
    }
    console.error(error);
    return reply.code(500).send({ error: { code: 'server_error' } });
  });
  return app;
}
