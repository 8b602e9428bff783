import { once } from 'node:events';
import { connect } from 'node:net';
import { expect, test, vi } from 'vitest';
import { createApp } from './app';
import { textBody } from './schema';
import { waitForTurn } from './turns';

test.each([
  ['the proxy', '10.0.0.1', '10.0.0.1', '203.0.113.7'],
  ['a network before the proxy', '10.0.0.1,203.0.113.0/24', '10.0.0.1', '198.51.100.20'],
  ['a stranger', '10.0.0.1', '198.51.100.9', '198.51.100.9'],
  ['anybody where there is no proxy', undefined, '10.0.0.1', '10.0.0.1'],
])('what %s says about the sender', async (_, proxy, remoteAddress, ip) => {
  const app = createApp(proxy);
  app.get('/', (request) => ({ ip: request.ip }));
  // The first address is the player's own claim; the proxies added the others.
  const headers = { 'x-forwarded-for': '192.0.2.1, 198.51.100.20, 203.0.113.7' };
  const answer = await app.inject({ url: '/', remoteAddress, headers });
  expect(answer.json()).toEqual({ ip });
});

const nested = (depth: number) => `${'['.repeat(depth)}${']'.repeat(depth)}`;
const text = JSON.stringify(`"${nested(99_999)}\\`);
const place = { key: 'mill', type: 'mill', name: 'Mill', lon: 19, lat: 47, since: 1 };
const list = JSON.stringify(Array.from({ length: 5000 }, () => place));

test.each([
  ['the longest list of a device', list, list],
  ['a text full of brackets', text, text],
  ['a name that could do harm', '{"__proto__":{"a":1},"b":2}', '{"b":2}'],
  ['ever deeper lists', nested(99_999), 422],
  ['lists without end', `[${'[],'.repeat(99_999)}0]`, 422],
])('%s as a body', async (_, payload, read) => {
  const app = createApp();
  app.post('/', ({ body }) => JSON.stringify(body));
  const headers = { 'content-type': 'application/json' };
  const answer = await app.inject({ method: 'POST', url: '/', headers, payload });
  expect(answer.statusCode === 200 ? answer.body : answer.statusCode).toEqual(read);
});

test('of a body of texts only the named members are kept', async () => {
  const app = createApp();
  app.post('/', { schema: textBody('email', 'password', 'name?') }, ({ body }) => body);
  const answer = await app.inject({ method: 'POST', url: '/', payload: { email: 'a', more: [{}, {}] } });
  expect(answer.json()).toEqual({ email: 'a', password: '' });
});

test.each([
  ['9', 200],
  ['10', 422],
  ['1e999', 422],
])('of at most 9, %s is answered with %i', async (n, status) => {
  const app = createApp();
  const schema = { querystring: { type: 'object', properties: { n: { type: 'integer', maximum: 9 } } } };
  app.get('/', { schema }, () => ({}));
  expect((await app.inject(`/?n=${n}`)).statusCode).toBe(status);
});

test.each([
  ['once of a proxy that names nobody', '10.0.0.1', 'POST', undefined, 1],
  ['not of one that does', '10.0.0.1', 'POST', '203.0.113.7', 0],
  ['not of a health check from its address', '10.0.0.1', 'GET', undefined, 0],
  ['not of a stranger', '198.51.100.9', 'POST', undefined, 0],
] as const)('the log tells %s', async (_, remoteAddress, method, player, times) => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const app = createApp('10.0.0.0/24');
  app.all('/', (request) => ({ ip: request.ip }));
  const headers = player ? { 'x-forwarded-for': player } : {};
  for (let request = 0; request < 2; request++) {
    const answer = await app.inject({ url: '/', method, remoteAddress, headers });
    expect(answer.json()).toEqual({ ip: player ?? remoteAddress });
  }
  expect(log).toHaveBeenCalledTimes(times);
  log.mockRestore();
});

/** A server in which time passes only while it answers, `ms` for each request. */
function slowApp() {
  const app = createApp('10.0.0.1');
  const answered: string[] = [];
  let clock = 0;
  const now = vi.spyOn(performance, 'now').mockImplementation(() => clock);
  app.addHook('onClose', () => now.mockRestore());
  app.all<{ Params: { name: string; ms: string } }>('/:name/:ms', ({ params: { name, ms } }) => {
    clock += Number(ms);
    answered.push(name);
    return {};
  });
  return { app, answered };
}

test('who asks for much holds up neither a class at one address nor, for long, who shares theirs', async () => {
  const { app, answered } = slowApp();
  const ask = (remoteAddress: string, authorization: string, path: string, times = 1) =>
    Array.from({ length: times }, () => app.inject({ url: path, remoteAddress, headers: { authorization } }));
  await Promise.all([
    ...ask('2001:db8:0:1::1', 'Eve', '/page/60', 2),
    ...ask('2001:db8:0:2::1', 'Eve', '/page/60', 2),
    ...ask('192.0.2.31', '', '/class/0.5', 31),
    ...ask('192.0.2.7', '', '/player/1'),
    ...ask('2001:db8:0:1::1', 'Ann', '/neighbour/1'),
  ]);
  const order = answered.filter((name, at) => name !== answered[at - 1]);
  expect(order).toEqual(['page', 'class', 'player', 'class', 'page', 'neighbour', 'page']);
  await app.close();
});

test('whoever has much long work waits for the others', async () => {
  const { app, answered } = slowApp();
  app.get<{ Params: { name: string } }>('/long/:name', async (request) => {
    for (let slice = 0; slice < 3; slice++) await waitForTurn(request);
    answered.push(request.params.name);
  });
  const ask = (name: string, remoteAddress: string) =>
    app.inject({ url: `/long/${name}`, remoteAddress, headers: { authorization: name } });
  const flood = Array.from({ length: 5 }, () => ask('Eve', '192.0.2.31'));
  await Promise.all([...flood, ask('neighbour', '192.0.2.31'), ask('player', '192.0.2.7')]);
  expect(answered.splice(0).slice(0, 3)).toEqual(['player', 'neighbour', 'Eve']);

  // Using many names doesn't help a sender either.
  const names = Array.from({ length: 5 }, (_, n) => ask(`Eve ${n}`, '192.0.2.31'));
  await Promise.all([...names, ask('player', '192.0.2.7')]);
  expect(answered.splice(0)[0]).toBe('player');

  // A school class at one address isn't mistaken for one sender with much work.
  const floods = Array.from({ length: 200 }, (_, n) => ask('Eve', `192.0.2.${n % 10}`));
  await Promise.all([...floods, ...Array.from({ length: 31 }, (_, n) => ask(`pupil ${n}`, '203.0.113.1'))]);
  expect(answered.indexOf('Eve')).toBe(31);
  await app.close();
});

test('who closes the game while a request waits still saves, unless many wait, but asks for nothing', async () => {
  const { app, answered } = slowApp();
  const address = await app.listen({ host: '127.0.0.1', port: 0 });
  await fetch(`${address}/first/10000`, { headers: { connection: 'close' } });
  for (const request of ['GET /page/1', 'PUT /save/2000', 'PUT /late/1']) {
    const socket = connect(Number(new URL(address).port), '127.0.0.1', () =>
      socket.write(`${request} HTTP/1.1\r\nHost: kestrine\r\n\r\n`, () => socket.destroy()),
    );
    await once(socket, 'close');
  }
  await fetch(`${address}/last/1`);
  expect(answered).toEqual(['first', 'save', 'last']);
  await app.close();
});
