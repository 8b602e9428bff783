import { ReadStream } from 'node:fs';
import { buffer } from 'node:stream/consumers';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import type { FastifyInstance } from 'fastify';

/** Pictures, sounds and fonts are compressed as they are. */
const SHRINKS = /\.(css|glb|html|js|json|txt|webmanifest)$/;

const compress = promisify(gzip);

/** Has files sent compressed. Each is compressed once for all players: for each of them anew, it would fill the memory. */
export function compressFiles(app: FastifyInstance): void {
  const kept = new Map<string, { edition: unknown; bytes: Promise<Buffer> }>();

  app.addHook('onSend', async ({ headers }, reply, payload) => {
    if (!(payload instanceof ReadStream) || !SHRINKS.test(String(payload.path))) return payload;
    reply.header('Vary', 'Accept-Encoding');
    if (reply.statusCode !== 200 || !/\bgzip\b/.test(String(headers['accept-encoding']))) return payload;
    const file = String(payload.path);
    const edition = reply.getHeader('ETag');
    let form = kept.get(file);
    if (form && form.edition === edition) {
      // Nobody needs to know whether it could be opened.
      payload.on('error', () => {}).destroy();
    } else {
      form = { edition, bytes: buffer(payload).then((content) => compress(content)) };
      kept.set(file, form);
      // The next player tries again.
      form.bytes.catch(() => kept.delete(file));
    }
    const bytes = await form.bytes;
    // Parts are of the file as it is: a browser would join the rest of that to a compressed beginning.
    reply.headers({ 'Content-Encoding': 'gzip', 'Content-Length': bytes.length, 'Accept-Ranges': 'none' });
    return bytes;
  });
}
