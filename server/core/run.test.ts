import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { expect, test } from 'vitest';
import { wordsFor } from './run';

test.each([
  ['a port that only root may open', { code: 'EACCES', syscall: 'listen', port: 443 }, /port 443\b.*KESTRINE_PORT/],
  ['a taken port', { code: 'EADDRINUSE', syscall: 'listen', port: 8080 }, /8080.*KESTRINE_PORT/],
  ['another machine’s address', { code: 'EADDRNOTAVAIL', syscall: 'listen', port: 8080 }, /KESTRINE_HOST/],
  ['an IPv6 address where there is none', { code: 'EAFNOSUPPORT', syscall: 'listen', port: 8080 }, /0\.0\.0\.0/],
  ['a name without an address', { code: 'ENOTFOUND', syscall: 'getaddrinfo' }, /KESTRINE_HOST/],
  ['another user’s folder', { code: 'EACCES', syscall: 'mkdir', path: 'data/maps' }, /data\/maps.*KESTRINE_DATA/],
])('who starts the server at %s reads what to do', (_, failure, words) => {
  expect(wordsFor(Object.assign(new Error(), failure))).toMatch(words);
});

test('an unexpected failure shows itself in full', () => {
  const failure = Object.assign(new Error('EMFILE: too many open files'), { code: 'EMFILE', syscall: 'open' });
  expect(wordsFor(failure)).toBe(failure);
});

const SERVER = `
  import { run } from ${JSON.stringify(new URL('run.ts', import.meta.url).href)};
  await run(async () => ({ close: async () => {} }));
  for (let line = 0; line < 5; line++) {
    console.log(line);
    console.error(line);
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
  process.exit(7);`;

test('a server outlives whoever reads its log', async () => {
  const server = spawn(process.execPath, ['--import', 'tsx', '--input-type=module', '-e', SERVER]);
  server.stdout.destroy();
  server.stderr.destroy();
  expect(await once(server, 'exit')).toEqual([7, null]);
});
