import type { AddressInfo } from 'node:net';
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core';
import { preview } from 'vite';
import { createGameServer, type GameServer } from '../server/server';
import { chromiumFlags, findChromium } from '../tools/setup/chromium.mjs';
import { PAGE_FOLDER } from './build';

export interface Journey {
  /** The page's address with its game server. */
  address: string;
  server: GameServer;
  /** Opens the game on a device of its own, at phone size. */
  device(): Promise<Page>;
  /** Ends the game server, or starts it again over the same data. */
  stopServer(): Promise<void>;
  startServer(): Promise<void>;
  end(): Promise<void>;
}

/** The packaged game with a real server and a real browser. */
export async function journey(dataFolder: string): Promise<Journey> {
  const page = await preview({ preview: { port: 0, host: '127.0.0.1' }, build: { outDir: PAGE_FOLDER } });
  const pagePort = (page.httpServer.address() as AddressInfo).port;
  const pageUrl = `http://localhost:${pagePort}/`;
  const browser: Browser = await chromium.launch({ executablePath: findChromium(), args: chromiumFlags });
  const contexts: BrowserContext[] = [];
  let port = 0;

  const made = {
    async startServer() {
      made.server = createGameServer(
        { dataFolder, confirmEmail: true, pageUrl, testMode: true },
        { log: () => undefined },
      );
      await made.server.app.listen({ port, host: '127.0.0.1' });
      ({ port } = made.server.app.server.address() as AddressInfo);
      made.address = `${pageUrl}?api=http://localhost:${port}`;
    },
    stopServer: () => made.server.app.close(),
    async device() {
      const context = await browser.newContext({ viewport: { width: 412, height: 800 }, locale: 'en-GB' });
      contexts.push(context);
      const opened = await context.newPage();
      await opened.goto(made.address);
      return opened;
    },
    async end() {
      await browser.close();
      await Promise.all([made.server.app.close(), page.close()]);
    },
  } as Journey;
  await made.startServer();
  return made;
}
