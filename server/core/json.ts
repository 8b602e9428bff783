import type { FastifyInstance } from 'fastify';
import { Refusal } from './refusal';

/**
 * How deeply a body may be nested, and how many commas and opening brackets it may have. The game's own bodies have up
 * to 6 levels; the longest, a list of 5000 places, has 35,000 such signs.
 */
const MOST = { depth: 20, signs: 40_000 };

/** Whether a body has so many parts, or parts within parts, that reading it would hold up everybody. */
function isTooComplex(json: string): boolean {
  let [depth, signs, isText] = [0, 0, false];
  for (let at = 0; at < json.length; at++) {
    const sign = json[at];
    if (sign === '\\') at += 1;
    else if (sign === '"') isText = !isText;
    else if (isText) continue;
    else if (sign === ',') signs += 1;
    else if (sign === '[' || sign === '{') [depth, signs] = [depth + 1, signs + 1];
    else if (sign === ']' || sign === '}') depth -= 1;
    if (depth > MOST.depth || signs > MOST.signs) return true;
  }
  return false;
}

/** Parses the bodies of all requests, each in its turn. Anybody may send one: the sender is checked later. */
export function readJson(app: FastifyInstance): void {
  // Members with names like "__proto__", which could do harm, are removed; the rest of the body is accepted.
  const read = app.getDefaultJsonParser('remove', 'remove');
  app.addContentTypeParser('application/json', { parseAs: 'buffer' }, (_request, body, done) => done(null, body));
  app.addHook('preValidation', (request, _reply, next) => {
    if (!Buffer.isBuffer(request.body)) return next();
    const text = request.body.toString();
    if (isTooComplex(text)) return next(new Refusal(422, 'validation_failed', { reason: 'the body is too complex' }));
    return void read(request, text, (error, body) => {
      request.body = body;
      next(error ?? undefined);
    });
  });
}
