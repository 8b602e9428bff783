import { receive } from '../../foundation/receive';
import { chunksOf, contentLength } from '../download/remote';
import { isWhole, MapHeader } from '../file/header';
import { sourceFromHandle, writeWhole, type SyncHandle } from './filestore';

/** Development tunnels show a warning page in place of the file, unless a header asks them not to. */
const TUNNELS = /\.devtunnels\.ms\b/i;
const REPORT_EVERY_MS = 120;

/** `total` is 0 when the server announced none. */
export type Report = (loaded: number, total: number) => void;

/** Downloads a map into an open file and gives its header. Fails unless all of it came and it is a map. */
export async function transfer(url: string, file: SyncHandle, report: Report): Promise<MapHeader> {
  file.truncate(0);
  const answer = await request(url);
  const total = contentLength(answer);
  let loaded = 0;
  let reported = -Infinity;
  for await (const chunk of chunksOf(answer)) {
    writeWhole(file, chunk, loaded);
    loaded += chunk.length;
    const now = performance.now();
    if (now - reported <= REPORT_EVERY_MS) continue;
    reported = now;
    report(loaded, total);
  }
  file.flush();
  report(loaded, total || loaded);
  if (loaded < total) throw new Error(`A letöltés megszakadt: ${loaded} / ${total} bájt érkezett meg.`);
  // A network's login page is an answer too, but it has no header to read.
  const header = new MapHeader(sourceFromHandle(file));
  if (!isWhole(header)) throw new Error('A letöltött térképfájl csonka.');
  return header;
}

async function request(url: string): Promise<Response> {
  // The query may hold a signature, which belongs into no message.
  const address = url.split('?', 1)[0];
  const headers = TUNNELS.test(url) ? { 'X-Tunnel-Skip-AntiPhishing-Page': 'true' } : undefined;
  const answer = await receive(url, { cache: 'no-store', ...(headers && { headers }) }).catch((error: unknown) => {
    const reason = error instanceof Error ? error.message : String(error);
    throw new Error(
      `Nem sikerült elérni: ${address}\n(${reason}) — ellenőrizd az URL-t, a CORS-t, és hogy fut-e a map-host.`,
    );
  });
  if (answer.ok) return answer;
  void answer.body?.cancel();
  throw new Error(`HTTP ${answer.status} – ${address}`);
}
