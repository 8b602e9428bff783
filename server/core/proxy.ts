import type { FastifyInstance } from 'fastify';

/**
 * Warns once in the log if the proxy doesn't seem to pass on the players' addresses: they would all share one player's
 * limits.
 */
export function watchProxy(app: FastifyInstance): void {
  let isTold = false;
  app.addHook('onRequest', async (request) => {
    const { headers, ip, method } = request;
    // Requests that only read don't count: they may be health checks, or come from the owner at this machine.
    if (isTold || method !== 'POST' || headers['x-forwarded-for']) return;
    // Only Fastify knows whether the sender is a trusted proxy: then it reads this header, and lists a second address.
    headers['x-forwarded-for'] = ip;
    if (request.ips?.length !== 2) return;
    isTold = true;
    console.error(`Perhaps the proxy at ${ip} doesn't say who asks: a request came without X-Forwarded-For. Then all players
  seem to be one, who soon meets the limits for wrong passwords. docs/hosting.md has the lines that web servers need.`);
  });
}
