import { type AddressInfo, createServer as listener } from 'node:net';
import { build, createServer, preview } from 'vite';
import { ensureDemoAccount } from '../../server/accounts/demo';
import { createMapHost } from '../../server/maps/host';
import { clientIdsFromEnv, weatherUrlFromEnv } from '../../server/core/settings';
import { settleRival } from '../../server/places/rival';
import { createGameServer } from '../../server/server';
import { makeMaps } from '../maps/make';
import { strongholds } from '../maps/places';

const HOST = '127.0.0.1';
const DATA = 'data';

/** The usual port, or any free one when somebody else has it. */
function freePort(usual: number): Promise<number> {
  return new Promise((resolve, reject) => {
    const probe = listener();
    probe.once('error', (error: NodeJS.ErrnoException) =>
      usual !== 0 && error.code === 'EADDRINUSE' ? resolve(freePort(0)) : reject(error),
    );
    probe.listen(usual, HOST, () => {
      const { port } = probe.address() as AddressInfo;
      probe.close(() => resolve(port));
    });
  });
}

const address = (port: number) => `http://localhost:${port}`;

const [pagePort, gamePort, mapPort] = await Promise.all([freePort(8080), freePort(8081), freePort(8082)]);
const pageUrl = `${address(pagePort)}/`;

makeMaps(`${DATA}/maps`);
const maps = createMapHost({ folder: `${DATA}/maps` });
const server = createGameServer({
  ...clientIdsFromEnv(),
  weatherUrl: weatherUrlFromEnv(),
  dataFolder: DATA,
  confirmEmail: false,
  pageUrl,
  testMode: false,
});
const demo = await ensureDemoAccount(server.game, { lat: 47.05, lon: 17.62, country: 'hu' });
settleRival(server.game, strongholds(`${DATA}/maps/hu.map`));
await maps.listen({ host: HOST, port: mapPort });
await server.app.listen({ host: HOST, port: gamePort });

// The page is built with the addresses of the servers that it belongs to.
process.env.KESTRINE_API_URL = address(gamePort);
process.env.KESTRINE_MAPS_URL = address(mapPort);

const place = { host: HOST, port: pagePort, strictPort: true, open: process.stdout.isTTY };
if (process.argv.includes('--dev')) {
  const page = await createServer({ server: place });
  await page.listen();
} else {
  await build({ logLevel: 'warn' });
  await preview({ preview: place });
}

console.log(`
Kestrine is at ${pageUrl}
  Play as ${demo.name} with the password ${demo.password}, or sign up.
  Game server ${address(gamePort)}, maps ${address(mapPort)} (any <country>.map in ${DATA}/maps is served)
  Mails and saved games are in ${DATA}/. Stop with Ctrl+C.`);

let leaving = false;
for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.on(signal, () => {
    if (leaving) return;
    leaving = true;
    void Promise.all([maps.close(), server.app.close()]).finally(() => process.exit(0));
  });
}
