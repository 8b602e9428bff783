import { expect, test, vi } from 'vitest';
import { createApp } from './app';

test.each([
  ['the proxy', '10.0.0.1', '10.0.0.1', '203.0.113.7'],
  ['a stranger', '10.0.0.1', '198.51.100.9', '198.51.100.9'],
  ['anybody where there is no proxy', undefined, '10.0.0.1', '10.0.0.1'],
])('what %s says about the sender', async (_, proxy, remoteAddress, ip) => {
  const app = createApp(proxy);
  app.get('/', (request) => ({ ip: request.ip }));
  const answer = await app.inject({ url: '/', remoteAddress, headers: { 'x-forwarded-for': '203.0.113.7' } });
  expect(answer.json()).toEqual({ ip });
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
