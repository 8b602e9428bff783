import { afterAll, expect, test } from 'vitest';
import { signUp, testServer } from '../testing';

const server = testServer();
afterAll(() => server.app.close());

async function newPlayer(name: string) {
  const { headers } = await signUp(server, name);
  return async (method: 'POST' | 'PUT', url: string, payload: object) =>
    expect((await server.app.inject({ method, url, headers, payload })).statusCode).toBe(200);
}

const rows = (batch: string, kind: string, key = 'mill') =>
  Array.from({ length: 200 }, (_, n) => ({ id: `${batch} ${n}`, key, kind }));

const stored = (sql: string) => server.game.db.all<{ id: string }>(sql).map(({ id }) => id);

test('who sends without end loses won trials, then the oldest rows, and nobody else loses any', async () => {
  const [sendOther, send] = [await newPlayer('Ilka'), await newPlayer('Kevin')];
  await sendOther('POST', '/chronicle', { rows: rows('other', 'quiz') });
  await send('POST', '/chronicle', { rows: rows('claims', 'claim') });
  for (let batch = 0; batch < 60; batch++) {
    await send('POST', '/chronicle', { rows: rows(`wins ${batch}`, 'quiz', 'x'.repeat(400)) });
    if (batch === 0) expect(stored('SELECT id FROM chronicle')).toHaveLength(600);
  }
  const kept = stored('SELECT id FROM chronicle');
  expect(kept.length).toBeLessThan(11_000);
  expect(kept).toEqual(expect.arrayContaining(['other 0', 'claims 0', 'wins 59 199']));
  expect(kept).not.toContain('wins 0 0');
});

test('gifts with long names take no more room than those of thousands of places', async () => {
  const send = await newPlayer('Bors');
  const sums = { purse: { coins: 0, elixir: 0, hired: 0, spent: 0 }, items: {}, spent: {} };
  for (const id of ['a', 'b', 'c', 'd']) {
    const gifts = Object.fromEntries(Array.from({ length: 1800 }, (_, n) => [`${id} ${n} ${'x'.repeat(480)}`, 1]));
    const change = { id, ledger: 'phone', from: sums, to: sums, gifts };
    await send('PUT', '/me/progress', { xp: 0, hp: 30, deaths: 0, coins: 0, elixir: 0, change });
  }
  const kept = stored('SELECT occasion AS id FROM gifts ORDER BY n').map((id) => id.slice(0, 6));
  expect(kept.length).toBeLessThan(4000);
  expect([kept[0]?.startsWith('a'), kept.at(-1)]).toEqual([false, 'd 1799']);
});

test('a device that registers again and again takes the room of no other', async () => {
  const send = await newPlayer('Vilma');
  const register = (id: string) =>
    send('PUT', '/me/devices', { device_id: id, platform: 'web', push_token: 'x'.repeat(4096) });
  await register('the-other');
  for (let time = 0; time < 200; time++) await register('this-one');
  expect(stored('SELECT id FROM devices')).toEqual(['the-other', 'this-one']);
});
