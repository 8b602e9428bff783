import { expect, test } from 'vitest';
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
