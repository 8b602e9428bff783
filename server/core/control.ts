import { setTimeout as wait } from 'node:timers/promises';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { Game, Mail } from './game';

/** What a test has ordered for the next requests to a path. */
interface Order {
  path: string;
  /** The request is refused with this status and this code, and isn't carried out. */
  status?: number;
  code?: string;
  /** The answer comes this much later. */
  delayMs?: number;
  /** No answer comes: the request gets lost on its way, or is carried out and the answer gets lost. */
  drop?: 'before' | 'after';
  times?: number;
}

const nextSchema = {
  body: {
    type: 'object',
    required: ['path'],
    properties: {
      path: { type: 'string' },
      status: { type: 'integer', minimum: 200, maximum: 599 },
      code: { type: 'string' },
      delayMs: { type: 'integer', minimum: 0 },
      drop: { enum: ['before', 'after'] },
      times: { type: 'integer', minimum: 1, default: 1 },
    },
  },
};

/** Ends the connection so that a browser reports a failure: after a plain close it would quietly repeat the request. */
const hangUp = (request: FastifyRequest) => request.raw.socket.end('no answer\r\n\r\n');

/** Lets tests simulate a bad network, read the mails and move the clock. Added in test mode only. */
export function addTestRoutes(app: FastifyInstance, game: Game): void {
  const orders: (Order & { times: number })[] = [];
  const running = new WeakMap<FastifyRequest, Order>();
  const mails: Mail[] = [];
  let offsetMs = 0;

  const now = game.now.bind(game);
  const mail = game.mail.bind(game);
  game.now = () => now() + offsetMs;
  game.mail = (sent) => {
    game.db.whenStored(() => mails.push(sent));
    mail(sent);
  };

  // This hook runs once the answer has its CORS headers: without them the page couldn't read a refusal.
  app.addHook('preParsing', async (request, reply) => {
    const path = request.url.split('?', 1)[0];
    const order = orders.find((order) => order.path === path);
    if (!order || request.method === 'OPTIONS') return undefined;
    order.times -= 1;
    if (order.times === 0) orders.splice(orders.indexOf(order), 1);

    running.set(request, order);
    const { drop, status, code } = order;
    if (drop === 'before') {
      reply.hijack();
      hangUp(request);
    } else if (status !== undefined || code !== undefined) {
      return reply.code(status ?? 500).send({ error: { code: code ?? 'server_error' } });
    }
    return undefined;
  });

  app.addHook('onSend', async (request, reply) => {
    const order = running.get(request);
    if (order?.delayMs) await wait(order.delayMs);
    if (order?.drop !== 'after') return;
    reply.hijack();
    hangUp(request);
  });

  app.post<{ Body: Order & { times: number } }>('/test/next', { schema: nextSchema }, ({ body }, reply) => {
    orders.push(body);
    return reply.code(204).send();
  });
  app.get('/test/mails', () => ({ mails }));
  app.post<{ Body: { offsetMs: number } }>(
    '/test/clock',
    { schema: { body: { type: 'object', required: ['offsetMs'], properties: { offsetMs: { type: 'number' } } } } },
    ({ body }, reply) => {
      offsetMs = body.offsetMs;
      return reply.code(204).send();
    },
  );
}
