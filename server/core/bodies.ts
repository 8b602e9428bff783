import type { FastifyInstance } from 'fastify';
import { CONFIG } from '../../src/foundation/config/config';
import { networkAsking, senderOf } from './turns';

/** Bytes that a body may have. One whose length isn't told beforehand counts as much. */
export const LONGEST_BODY = 2 ** 20;
/** Shorter ones are read at once. */
const SHORT = 2 ** 14;
/** For the others together. Until it is answered, a list of places takes up to fourteen times its length. */
const ROOM = 2 ** 24;

interface Body {
  network: string;
  sender: string;
  bytes: number;
  read: () => void;
}

/**
 * Leaves long bodies unread, on their way, until there is room for them in the memory. Of each sender one is read at a
 * time, and of each network as many as fit in a quarter of what is free: others always find room.
 */
export function limitBodies(app: FastifyInstance): void {
  const waiting = new Set<Body>();
  /** Bytes of those that are read, by network and by sender. */
  const sums = new Map<string, number>();
  let free = ROOM;

  function count({ network, sender }: Body, bytes: number): void {
    free -= bytes;
    for (const who of [network, sender]) {
      const sum = (sums.get(who) ?? 0) + bytes;
      if (sum > 0) sums.set(who, sum);
      else sums.delete(who);
    }
  }

  function readIfRoom(body: Body): void {
    const { network, sender, bytes, read } = body;
    const own = sums.get(network) ?? 0;
    // The first of a network may take the last of the room.
    const room = own > 0 ? free / 4 - own : free;
    if (sums.has(sender) || bytes > room) return;
    waiting.delete(body);
    count(body, bytes);
    read();
  }

  app.addHook('preParsing', (request, reply, _payload, next) => {
    const { headers, socket } = request;
    const bytes = headers['transfer-encoding'] ? LONGEST_BODY : Number(headers['content-length'] ?? 0);
    // Those that are too long are refused unread.
    if (bytes <= SHORT || bytes > LONGEST_BODY) {
      next();
      return;
    }
    const body = { network: networkAsking(request), sender: senderOf(request), bytes, read: next };
    // The game waits no longer, and asks again.
    const end = setTimeout(() => socket.destroy(), CONFIG.api.timeoutMs);
    reply.raw.once('close', () => {
      clearTimeout(end);
      if (waiting.delete(body)) return;
      count(body, -bytes);
      waiting.forEach(readIfRoom);
    });
    waiting.add(body);
    readIfRoom(body);
  });
}
