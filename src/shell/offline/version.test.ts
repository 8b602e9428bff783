import { expect, test } from 'vitest';
import { afterAnswer, markOf } from './version';

const STAMP = '202612270049';
const page = (stamp: string) => `<!doctype html><title>Kestrine</title>\n${markOf(stamp)}\n`;

test.each([
  ['the page of this version', 200, page(STAMP), 'play'],
  ['the same, with something that its host added', 200, `${page(STAMP)}<script src="/count.js"></script>`, 'play'],
  ['a later release', 200, page('202701010000'), 'renew'],
  ['an older release, restored by the host', 200, page('202601010000'), 'renew'],
  ['the login page of a network', 200, '<h1>Welcome on board</h1>', 'show'],
  ['a redirect', 0, '', 'show'],
  ['a removed game', 404, 'Not found', 'show'],
  ['a server error', 502, '<h1>Bad Gateway</h1>', 'play'],
])('%s', (_, status, body, next) => {
  expect(afterAnswer(status, body, STAMP)).toBe(next);
});
