import { afterEach, expect, test } from 'vitest';
import { save } from '../../game/chronicle/log';
import { newPlace, type PlaceRecord } from '../../game/chronicle/rows';
import { player } from '../../game/player/player';
import { showChronicle } from './chronicle';

const held = (name: string, since: number, at: Partial<PlaceRecord> = {}): PlaceRecord => ({
  ...newPlace('castle', name, since),
  owner: player.name,
  since,
  ...at,
});

const keep = (places: PlaceRecord[]) => save(new Map(places.map((place, i) => [`castle|${i}`, place])));
const rows = () => [...document.querySelectorAll('.register li')];

function openHoldings(): void {
  showChronicle();
  document.getElementById('chronicle-holdings')?.click();
}

afterEach(() => {
  document.getElementById('profile-close')?.click();
  keep([]);
});

test('holdings show their names as they are, and a way to the map where their position is known', () => {
  keep([held('<b>Fort</b> & Son', 3, { lon: 17, lat: 47 }), held('', 2), held('Keep', 1)]);
  openHoldings();
  const shown = rows().map((row) => [row.querySelector('strong')?.textContent, row.querySelector('button') !== null]);
  expect(shown).toEqual([
    ['<b>Fort</b> & Son', true],
    ['poi.castle', false],
    ['Keep', false],
  ]);
});

test('thousands of holdings come as they are scrolled', async () => {
  keep(Array.from({ length: 5000 }, (_, i) => held(`Castle ${i}`, 5000 - i)));
  openHoldings();
  expect(rows()).toHaveLength(50);
  document.querySelector('.more-row')?.scrollIntoView();
  await expect.poll(rows).toHaveLength(100);
  expect(rows().at(-1)?.textContent).toContain('Castle 99');
});

test('the chronicle doesn’t list types of places made by the game', () => {
  showChronicle();
  const pictures = [...document.querySelectorAll('.register img')].map((image) => image.getAttribute('src'));
  expect(pictures).toContain('icons/poi/castle.png');
  expect(pictures.filter((url) => /forage|treasure/.test(url ?? ''))).toEqual([]);
});
