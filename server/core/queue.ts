import type { ServerResponse } from 'node:http';

/** The answers that wait, by connection. */
const queues = new WeakMap<object, Set<ServerResponse>>();

/** How many requests of one connection may wait. Some phones send a few before the first one is answered. */
const MOST_WAITING = 20;

/**
 * Answers the requests of a connection one after the other. Node hands them out all at once, and when the connection
 * closes, Node ends only the answer that is on its way: the files of the others would stay open.
 */
export function queueUp(response: ServerResponse, answer: () => void): void {
  if (response.socket) {
    answer();
    return;
  }
  const { socket } = response.req;
  const queue = queues.get(socket) ?? new Set();
  queues.set(socket, queue.add(response));
  if (queue.size > MOST_WAITING) socket.destroy();
  // A response gets the connection when the one before it has gone out.
  response.once('socket', () => {
    queue.delete(response);
    // Node still flushes the response after this event.
    process.nextTick(answer);
  });
}
