import { afterEach, expect, test } from 'vitest';
import { player } from '../../../game/player/player';
import { spot, standAt } from '../../testing';
import type { GeneratedPlace } from '../../types';
import { closePoiPopup, showPoiPopup, updatePoiPopup } from '../card';
import { wireMadeFronts } from './fronts';

wireMadeFronts();

const at = { x: 0, z: 0 };
standAt(at);

const fair = { ...spot, type: 'custom' as const, kind: 'info', desc: 'Hear!', reward: 7, rewardText: 'Thanks!' };
const gift = () => document.querySelector<HTMLElement>('#poi-popup:not([hidden]) .poi-reward-btn');

afterEach(closePoiPopup);

test.each<[string, GeneratedPlace, gives: object, staysOpen: boolean]>([
  ['a chest', { ...spot, type: 'treasure', key: 't|1', coins: 68 }, { coins: 68 }, false],
  [
    'a well, which gives no more than fits',
    { ...spot, type: 'well', key: 'w|1', cat: 'poi/fountain', kesz: false },
    { elixir: 2 },
    true,
  ],
  ['a daily reward', { ...fair, key: 'fair#0', visit: 'fair@1', once: false }, { coins: 7 }, true],
  ['a reward given once', { ...fair, key: 'fair#1', visit: 'fair@2', once: true }, { coins: 7 }, true],
])('%s pays once, and only within reach', (_, place, gives, staysOpen) => {
  player.setElixir(player.elixirMax - 2);
  const before = { coins: player.coins, elixir: player.elixir };
  const gained = () => ({ coins: player.coins - before.coins, elixir: player.elixir - before.elixir });

  at.x = 60;
  showPoiPopup(place);
  expect(gift()).toBeNull();
  at.x = 0;
  updatePoiPopup();
  const button = gift();

  at.x = 60;
  button?.click();
  expect(gained()).toEqual({ coins: 0, elixir: 0 });
  at.x = 0;
  button?.click();
  button?.click();
  expect(gained()).toEqual({ coins: 0, elixir: 0, ...gives });
  expect(document.querySelector('#poi-popup:not([hidden])') !== null).toBe(staysOpen);
  expect(gift()).toBeNull();
});
