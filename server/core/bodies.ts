import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { CONFIG } from '../../src/foundation/config/config';
import { networkAsking, senderOf } from './turns';

/** The most bytes that a body may have. A body of unannounced length counts as this long. */
export const LONGEST_BODY = 2 ** 20;
/** Bodies up to this length needn't wait. */
const SHORT = 2 ** 14;

interface Body {
  network: string;
  sender: string;
  bytes: number;
  next: () => void;
}

/**
 * Limits the memory that long bodies take up to `size` bytes: a body waits until there is room for it, and keeps its
 * room until its request is answered. Each sender may have one body there at a time, and each network as many as fit
 * into its `share` of the free room, so that others always find some.
 */
function openRoom(size: number, share: number) {
  const waiting = new Set<Body>();
  /** Bytes of the bodies that were let in, by network and by sender. */
  const sums = new Map<string, number>();
  let free = size;

  function count({ network, sender }: Body, bytes: number): void {
    free -= bytes;
    for (const who of [network, sender]) {
      const sum = (sums.get(who) ?? 0) + bytes;
      if (sum > 0) sums.set(who, sum);
      else sums.delete(who);
    }
  }

  function enterIfRoom(body: Body): void {
    const { network, sender, bytes, next } = body;
    const own = sums.get(network) ?? 0;
    // A network's first body may take all the room that is left.
    const room = own > 0 ? free * share - own : free;
    if (sums.has(sender) || bytes > room) return;
    waiting.delete(body);
    count(body, bytes);
    next();
  }

  return (request: FastifyRequest, reply: FastifyReply, next: () => void): void => {
    const { headers, socket } = request;
    const bytes = headers['transfer-encoding'] ? LONGEST_BODY : Number(headers['content-length'] ?? 0);
    // Fastify refuses bodies that are too long, without reading them.
    if (bytes <= SHORT || bytes > LONGEST_BODY) {
      next();
      return;
    }
    const body = { network: networkAsking(request), sender: senderOf(request), bytes, next };
    // After this time the game has given up the request, and sends it again.
    const end = setTimeout(() => socket.destroy(), CONFIG.api.timeoutMs);
    reply.raw.once('close', () => {
      clearTimeout(end);
      if (waiting.delete(body)) return;
      count(body, -bytes);
      waiting.forEach(enterIfRoom);
    });
    waiting.add(body);
    enterIfRoom(body);
  };
}

/**
 * Long bodies wait twice: unread, until there is room for them in memory, and once more before they are parsed, since a
 * list of places then takes up to fourteen times its length. A body that is announced but never sent takes up none of
 * the second room.
 */
export function limitBodies(app: FastifyInstance): void {
  const [waitToRead, waitToParse] = [openRoom(2 ** 27, 1 / 16), openRoom(2 ** 24, 1 / 4)];
  app.addHook('preParsing', (request, reply, _payload, next) => waitToRead(request, reply, next));
  app.addHook('preValidation', waitToParse);
}
