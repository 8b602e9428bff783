import { connect, createServer, type AddressInfo, type Server } from 'node:net';
import { pipeline } from 'node:stream';
import type { FastifyInstance } from 'fastify';

const HOST = '127.0.0.1';

export interface Address {
  url: string;
  /** Starts a server there. */
  open(server: FastifyInstance): Promise<void>;
  /** Closes the server there. Until another one is opened, nothing answers. */
  close(): Promise<void>;
}

const portOf = (server: Pick<Server, 'address'>) => (server.address() as AddressInfo).port;

/**
 * An address that stays the same while the servers behind it change. A port that is released may soon be another
 * test's.
 */
export async function newAddress(): Promise<Address> {
  let current: FastifyInstance | undefined;
  const proxy = createServer((caller) => {
    if (current) pipeline(caller, connect(portOf(current.server), HOST), caller, () => undefined);
    else caller.resetAndDestroy();
  });
  await new Promise<void>((resolve) => void proxy.listen(0, HOST, resolve));
  proxy.unref();
  return {
    url: `http://localhost:${portOf(proxy)}`,
    async open(server) {
      await server.listen({ host: HOST, port: 0 });
      current = server;
    },
    async close() {
      const ending = current;
      current = undefined;
      await ending?.close();
    },
  };
}
