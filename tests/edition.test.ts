import { renameSync, writeFileSync } from 'node:fs';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { holdingsOf } from '../server/places/holdings';
import type { PlaceReport } from '../src/foundation/client/wire';
import type { LonLat } from '../src/map/file/types';
import { hungary } from '../tools/maps/countries/hungary';
import { encodeCountry } from '../tools/maps/file/writer';
import { placesOf } from '../tools/maps/places';
import { type Journey, startJourney, newPlayer, PASSWORD, reopenWith, waitForTown, signIn } from './journey';

let game: Journey;

beforeAll(async () => void (game = await startJourney()));
afterAll(() => game.end());

const CHURCH = 'Szent Mihály-templom';
const HALL = 'Városháza';

const mapFile = (edition = 'hu') => `${game.mapsFolder}/${edition}.map`;

const eastward = ([lon, lat]: LonLat): LonLat => [lon + 5e-5, lat];

/** The next edition lacks the town hall and draws all else some metres further east. */
function drawEdition(): void {
  const { points, ways, ...country } = hungary();
  const next = {
    ...country,
    points: points.filter(({ name }) => name !== HALL),
    ways: ways
      .filter(({ name }) => name !== HALL)
      .map((way) => ({ ...way, rings: way.rings.map((ring) => ring.map(eastward)) })),
  };
  const edition = { comment: 'kestrine/1 v:2026-10-01T08:15:00.000Z name:hu', createdBy: 'kestrine', created: 1 };
  writeFileSync(mapFile('next'), encodeCountry(next, edition));
}

function found(place: PlaceReport | undefined): PlaceReport {
  if (!place) throw new Error('The map lacks a place that the test needs.');
  return place;
}

test('a holding that the next map lacks is paid for; those drawn elsewhere stay the player’s, and guarded', async () => {
  const id = await newPlayer(game, 'Ilka');
  // The server wouldn't believe that a new account has won so much.
  game.server.game.db.run('UPDATE accounts SET created_at = 0');
  const held = () =>
    holdingsOf(game.server.game, id)
      .map(({ key, guards }) => ({ key, guards }))
      .toSorted((a, b) => b.guards - a.guards);
  const page = await game.device();
  await waitForTown(page);
  await signIn(page, 'Ilka', PASSWORD);

  drawEdition();
  const [before, after] = [placesOf(mapFile()), placesOf(mapFile('next'))];
  const keys = new Set(after.map(({ key }) => key));
  const church = found(before.find(({ name }) => name === CHURCH));
  const hall = found(before.find(({ name }) => name === HALL));
  const wood = found(before.find(({ name, type, key }) => name === '' && type === 'forest' && !keys.has(key)));
  const at = Date.now() - 60_000;
  const places = [church, hall, wood].map(({ key, ...place }) => {
    const entries = [{ id: key, at, by: 'Ilka', kind: 'claim' }];
    return [key, { ...place, last: at, owner: 'Ilka', since: at, claims: 1, entries }];
  });
  const garrison = { n: 2, until: at + 86_400_000, at: at + 1 };
  await reopenWith(game, page, {
    coins: 50,
    guards: { v: 1, pool: 0, places: { [church.key]: garrison } },
    chronicle: { v: 1, kulcs: 2, places: Object.fromEntries(places) },
  });
  await expect.poll(() => held().length).toBe(3);

  renameSync(mapFile('next'), mapFile());
  await page.reload();
  await page.click('#offer:has-text("(2026-10-01)") #offer-accept');
  const { key } = found(after.find(({ name }) => name === CHURCH));
  expect(key).not.toBe(church.key);
  const inWood = expect.stringMatching(/^\|forest\|/) as string;
  await expect.poll(held).toEqual([
    { key, guards: 2 },
    { key: inWood, guards: 0 },
  ]);
  expect(held().every((place) => keys.has(place.key))).toBe(true);
  const stored = (name: string) => page.evaluate((item) => localStorage.getItem(`kestrine.${item}`) ?? '', name);
  expect(await stored('coins')).toBe('150');
  const messages = await stored('messages');
  expect(messages.match(/"msg\.\w+"/g)).toEqual(['"msg.vanished"']);
  expect(messages).toContain(HALL);
});
