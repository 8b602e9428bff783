import { ReadStream } from 'node:fs';
import { buffer } from 'node:stream/consumers';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import type { FastifyInstance } from 'fastify';

/** The types of file that compression makes smaller; pictures, sounds and fonts are compressed already. */
const SHRINKS = /\.(css|glb|html|js|json|txt|webmanifest)$/;

const compress = promisify(gzip);

/**
 * Sends files compressed. Each version of a file is compressed once for all players: doing it for each player would
 * fill the memory.
 */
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
      // The kept form is sent: it doesn't matter whether this stream could open the file.
      payload.on('error', () => {}).destroy();
    } else {
      form = { edition, bytes: buffer(payload).then((content) => compress(content)) };
      kept.set(file, form);
      // After a failure, the next request tries again.
      form.bytes.catch(() => kept.delete(file));
    }
    const bytes = await form.bytes;
    // No ranges: they are cut from the uncompressed file, and a browser would join one to a compressed beginning.
    reply.headers({ 'Content-Encoding': 'gzip', 'Content-Length': bytes.length, 'Accept-Ranges': 'none' });
    return bytes;
  });
}
