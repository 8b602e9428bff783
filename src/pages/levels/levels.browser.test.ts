import { expect, test } from 'vitest';
import { player, setOwnedPlaces, xpForLevel } from '../../game/player/player';
import { showLevels } from './levels';

const texts = (selector: string) => Array.from(document.querySelectorAll(selector), (found) => found.textContent);

test('only what the player lacks is marked, and the reason that holds the level is told', () => {
  setOwnedPlaces(2);
  player.setCoins(50);
  const total = [2, 3, 4, 5, 6, 7, 8].reduce((sum, level) => sum + xpForLevel(level), 0);
  player.addXp(total, 'test');
  // The ranks on the way brought gifts.
  player.setCoins(50);
  showLevels();
  expect(texts('[aria-current] th')).toEqual(['6']);
  expect(texts('p.lacking')).toEqual(['levels.blocked']);
  const lacking = Array.from(document.querySelectorAll('td .lacking'), (need) => [
    need.closest('tr')?.querySelector('th')?.textContent,
    need.textContent,
  ]);
  expect(lacking.slice(0, 4)).toEqual([
    ['7', 'levels.needOwned'],
    ['11', 'levels.needOwned'],
    ['15', 'levels.needOwned'],
    ['15', 'levels.needCoins'],
  ]);
  // More quizzes come every five levels, more elixir and harder trials with each new rank.
  expect(texts('.levels tbody th + td .perks').slice(0, 7)).toEqual([
    'levels.elixirMax',
    '',
    'levels.elixirMax\u00A0· levels.harder',
    '',
    '',
    'levels.quiz',
    'levels.elixirMax\u00A0· levels.harder',
  ]);
});
