import { expect, test } from 'vitest';
import type { PlaceWithOwner } from '../../src/foundation/client/wire';
import { rng } from '../../src/foundation/rng';
import { createAccount } from '../accounts/store';
import { testServer } from '../testing';
import { claimPlace, releasePlace } from './holdings';

test('an answer has the places within the box, whatever changed since the last one', async () => {
  const { app, game, clock } = testServer();
  const random = rng(7);
  const newPlayer = (name: string) =>
    createAccount(game, { name, email: `${name}@home.example`, lang: 'en', terms: '', verified: true });
  let players = ['Ilka', 'Bors', 'Eve'].map(newPlayer);
  const anyone = () => players[Math.floor(random() * players.length)] ?? newPlayer('Nobody');
  // Around the point where both coordinates change their sign. Many places lie on a cell's edge, and one cell has more
  // places than are read at a time.
  const randomDegrees = () => (random() < 0.5 ? 0.05 : Math.round((random() - 0.5) * 40) / 20);

  for (let round = 0; round < 1000; round++) {
    clock.now += 1000;
    const [player, key] = [anyone(), `mill ${Math.floor(random() * 600)}`];
    const place = { key, type: 'mill', name: '', lon: randomDegrees(), lat: randomDegrees() };
    if (random() < 0.8) claimPlace(game, player, place, clock.now);
    else releasePlace(game, player.id, key);
    if (round % 100 === 50) game.db.run('UPDATE accounts SET name = ? WHERE id = ?', [`Nr. ${round}`, player.id]);
    if (round === 700) {
      game.db.run('DELETE FROM accounts WHERE id = ?', [player.id]);
      players = players.filter(({ id }) => id !== player.id);
    }

    const [west, south] = [randomDegrees(), randomDegrees()];
    const [east, north] = [west + random(), south + random()];
    const answer = await app.inject(`/places/area?bbox=${[west, south, east, north].join()}`);
    const expected = game.db.all<{ key: string; owner: string }>(
      `SELECT key, accounts.name AS owner, lon, lat FROM places JOIN accounts ON accounts.id = holder
       WHERE released = 0 AND lon BETWEEN ? AND ? AND lat BETWEEN ? AND ? ORDER BY key`,
      [west, east, south, north],
    );
    const { places } = answer.json<{ places: PlaceWithOwner[] }>();
    const found = places.map((known) => ({ key: known.key, owner: known.owner, lon: known.lon, lat: known.lat }));
    expect(found.toSorted((a, b) => (a.key < b.key ? -1 : 1))).toEqual(expected);
  }
  await app.close();
});

test('nobody has an answer made without reading it', async () => {
  const { app } = testServer();
  expect((await app.inject({ method: 'HEAD', url: '/places/area?bbox=17,46,18,47' })).statusCode).toBe(404);
  await app.close();
});
