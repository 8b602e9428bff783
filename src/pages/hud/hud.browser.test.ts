import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { announce } from '../../foundation/events';
import { element } from '../../foundation/page/element';
import { player } from '../../game/player/player';
import type { RewardFlightOptions } from '../../stages/rewards/flights';
import { setPlaceName } from '../../windows/status';
import { openMarket } from '../market/market';
import { wireHud } from './hud';

const game = vi.hoisted(() => ({ signedIn: true, flights: [] as RewardFlightOptions[] }));
vi.mock('../../foundation/client/auth', async (original) => ({
  ...(await original<object>()),
  isLoggedIn: () => game.signedIn,
}));
vi.mock('../../stages/rewards/flights', () => ({
  kozep: () => undefined,
  repul: (flight: RewardFlightOptions) => void game.flights.push(flight),
}));

const part = (id: string) => document.getElementById(id) as HTMLElement;
const coins = () => Number(part('coins-num').textContent);
const marker = element('div', { id: 'marker' });

beforeAll(() => {
  CONFIG.api.baseUrl = 'https://game.example';
  document.body.append(marker, element('button', { id: 'menu-button' }, 'Menu'));
  wireHud();
});
beforeEach(() => {
  game.flights = [];
  player.setCoins(10);
});

test('landing coins raise the counter, which includes changes made meanwhile', async () => {
  player.addCoins(7);
  player.addCoins(20);
  player.addXp(5, 'test');
  expect(coins()).toBe(10);
  await expect.poll(() => game.flights).toHaveLength(2);
  const [first, xp] = game.flights;
  expect([first?.n, first?.felirat, xp?.fajta, xp?.n]).toEqual([27, '+27', 'xp', 5]);
  first?.erkezik?.(20);
  player.spendCoins(5);
  player.addCoins(3);
  expect(coins()).toBe(25);
  await expect.poll(() => game.flights).toHaveLength(3);
  first?.erkezik?.(7);
  first?.vege?.();
  expect([coins(), part('coins').className]).toEqual([32, 'raised']);
  game.flights[2]?.erkezik?.(3);
  game.flights[2]?.vege?.();
  expect([coins(), player.coins, part('coins').className]).toEqual([35, 35, 'raised']);
  await expect.poll(() => part('coins').className).toBe('');
});

test('a game’s reward flies once its result is shown', async () => {
  const told = document.body.appendChild(element('div', { class: 'game decided' }));
  player.addCoins(7);
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(game.flights).toHaveLength(0);
  told.remove();
  await expect.poll(() => game.flights).toHaveLength(1);
  game.flights[0]?.erkezik?.(7);
  game.flights[0]?.vege?.();
});

test('a sign-out hides the values; coins won meanwhile show without a flight', () => {
  const shown = () => ['hud-guest', 'hud-values', 'marker-plate'].map((id) => part(id).checkVisibility());
  expect([...shown(), marker.dataset.standing]).toEqual([false, true, true, 'ok']);
  openMarket();
  part('coins').click();
  const closed = () => ['market-popup', 'coins-popup'].map((id) => part(id).hidden);
  expect(closed()).toEqual([false, false]);
  game.signedIn = false;
  announce('kestrine:auth');
  expect([...shown(), marker.dataset.standing, ...closed()]).toEqual([true, false, false, undefined, true, true]);
  player.addCoins(30);
  game.signedIn = true;
  announce('kestrine:auth');
  expect(coins()).toBe(40);
});

test('the settlement’s name never covers the call to sign in, however long that is', async () => {
  game.signedIn = false;
  announce('kestrine:auth');
  setPlaceName('Vércsevár');
  const guest = part('hud-guest');
  const room = () => Math.round(guest.getBoundingClientRect().top - part('place-box').getBoundingClientRect().bottom);
  await expect.poll(room).toBe(10);
  guest.textContent = 'Sign in and conquer the places around you. '.repeat(4);
  await expect.poll(room).toBe(10);
});
