import { afterAll, expect, test } from 'vitest';
import { signUp, testServer } from '../testing';

const server = testServer();
afterAll(() => server.app.close());

test('the next answers of a path can be refused, delayed and lost', async () => {
  const { tokens } = await signUp(server, 'Kevin');
  const origin = await server.app.listen({ host: '127.0.0.1', port: 0 });
  const post = (path: string, body: object) =>
    fetch(origin + path, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Origin: 'http://localhost' },
      body: JSON.stringify(body),
    });
  const next = (order: object) => post('/test/next', { path: '/auth/refresh', ...order });
  const renew = () => post('/auth/refresh', { refresh_token: tokens.refresh_token });
  const renewals = () => server.game.db.all("SELECT hash FROM tokens WHERE kind = 'refresh'").length;

  await next({ status: 503, times: 2 });
  for (const status of [503, 503, 200]) {
    const answer = await renew();
    expect([answer.status, answer.headers.get('access-control-allow-origin')]).toEqual([status, 'http://localhost']);
  }

  await next({ drop: 'before' });
  await expect(renew()).rejects.toThrow();
  expect(renewals()).toBe(2);
  await next({ drop: 'after' });
  await expect(renew()).rejects.toThrow();
  expect(renewals()).toBe(3);

  await next({ delayMs: 150 });
  const start = performance.now();
  expect((await renew()).status).toBe(200);
  expect(performance.now() - start).toBeGreaterThan(140);

  await post('/test/clock', { offsetMs: 91 * 86_400_000 });
  expect((await renew()).status).toBe(401);
});
