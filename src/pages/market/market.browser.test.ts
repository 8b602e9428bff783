import { expect, test } from 'vitest';
import { announce } from '../../foundation/events';
import { adopt } from '../../game/bag/inventory';
import { openMarket } from './market';

const part = (id: string) => document.getElementById(id);

function bagComes(makk: number): void {
  adopt({ items: { makk } });
  announce('kestrine:sync');
}

test('a bag that comes from another device fills the open list, and disturbs nobody who is choosing', () => {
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
