import type { FastifyInstance } from 'fastify';

/** Warns once in the log when the proxy doesn't seem to say who asks: all its players would share the limits of one. */
export function watchProxy(app: FastifyInstance): void {
  let isTold = false;
  app.addHook('onRequest', async (request) => {
    const { headers, ip, method } = request;
    // Health checks, and the owner who looks at the page on this machine, only read.
    if (isTold || method !== 'POST' || headers['x-forwarded-for']) return;
    // Only Fastify knows whether the sender is a trusted proxy: then it reads this header, and lists a second address.
    headers['x-forwarded-for'] = ip;
    if (request.ips?.length !== 2) return;
    isTold = true;
    console.error(`Perhaps the proxy at ${ip} doesn't say who asks: a request came without X-Forwarded-For. Then all players
  seem to be one, who soon meets the limits for wrong passwords. docs/hosting.md has the lines that web servers need.`);
  });
}
