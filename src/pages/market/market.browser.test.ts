import { expect, test, vi } from 'vitest';
import { announce } from '../../foundation/events';
import { tap } from '../../foundation/testing/thumb';
import { adopt, count } from '../../game/bag/inventory';
import { levelStart } from '../../game/player/levels';
import { player, setOwnedPlaces } from '../../game/player/player';
import { doors } from '../../windows/doors';
import { openMarket } from './market';

const part = (id: string) => document.getElementById(id);

function bagComes(makk: number): void {
  adopt({ items: { makk } });
  announce('kestrine:sync');
}

test('"Max" lowers a number that costs more than the player’s gold', () => {
  player.setCoins(7);
  openMarket();
  part('market-guard')?.click();
  for (let n = 0; n < 4; n++) part('market-count-more')?.click();
  expect(document.querySelector('#market-popup .total')?.textContent).toBe('market.guardTotal');
  part('market-max')?.click();
  expect(document.querySelector('#market-popup output')?.textContent).toBe('2');
});

test('a bag from another device updates the open list, but not a number being chosen', () => {
  openMarket();
  part('market-tab-sell')?.click();
  bagComes(3);
  const row = part('sell-makk');
  row?.focus();
  bagComes(3);
  expect(document.activeElement).toBe(row);

  row?.click();
  part('market-count-more')?.click();
  bagComes(9);
  expect(document.querySelector('#market-popup output')?.textContent).toBe('2');
});

test('a double tap on a row of the list sells nothing', async () => {
  openMarket();
  part('market-tab-sell')?.click();
  bagComes(3);
  const before = count('makk');
  tap(part('sell-makk'));
  tap(part('market-sell'));
  expect([part('market-sell') !== null, count('makk')]).toEqual([true, before]);
});

test('a sale leaves the card of the place open from which the player came: the way there may be paid', () => {
  const close = vi.fn();
  doors.placeCard = { close, locked: () => false };
  openMarket();
  part('market-tab-sell')?.click();
  bagComes(3);
  part('sell-makk')?.click();
  part('market-sell')?.click();
  expect(part('notice-popup')?.hidden).toBe(false);
  expect(close).not.toHaveBeenCalled();
});

test('a notice tells of a level lost by a purchase', () => {
  player.addXp(levelStart(7), 'quiz');
  player.setCoins(20);
  setOwnedPlaces(3);
  player.refreshLevel();
  openMarket();
  part('market-tab-buy')?.click();
  part('market-guard')?.click();
  part('market-buy')?.click();
  expect(part('notice-lines')?.textContent).toContain('level.down');
});
