import { afterEach, expect, test, vi } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { type Answer, fakeServer } from '../../foundation/testing/fakeserver';
import { record } from '../../game/chronicle/claim';
import { poiKey } from '../../game/chronicle/key';
import { WIN_KINDS } from '../../game/chronicle/rows';
import { addPool, pool } from '../../game/guards/guards';
import { closePoiPopup, showPoiPopup } from '../../places/card/card';
import { spot, standAt } from '../../places/testing';
import type { MapPlace } from '../../places/types';
import { wireMapFront } from '../front/mapfront';

CONFIG.api.baseUrl = 'https://game.example';
standAt({ x: 0, z: 0 });
wireMapFront();

const press = (id: string) => document.getElementById(id)?.click();

let places = 0;

afterEach(() => {
  closePoiPopup();
  press('notice-ok');
  vi.unstubAllGlobals();
});

test.each<[string, answer: (rival: object) => Answer | Promise<Answer>, pays: number, reads: string]>([
  ['is still the player’s', () => [200, { places: [] }], 1, 'guard.done'],
  ['a rival has won meanwhile', (rival) => [200, { places: [rival] }], 0, 'claim.theirs'],
  ['may be lost, but nobody tells', () => null, 1, 'guard.done'],
  ['is left before the answer', () => new Promise(() => press('poi-back')), 1, 'guard.done'],
])('two taps post a mercenary once, and none at a place that is lost: one that %s', async (_, answer, pays, reads) => {
  places += 1;
  const place: MapPlace = { ...spot, lat: 47 + places / 100, id: `church${places}`, type: 'church', siege: false };
  for (const kind of WIN_KINDS) record(place, { kind });
  const before = addPool(2);
  fakeServer(() => null);
  showPoiPopup(place);
  press('poi-quests');

  const { lon, lat } = place;
  const owned_since = new Date(Date.now() + 60_000).toISOString();
  fakeServer(() => answer({ key: poiKey(place), owner: 'Bors', owned_since, claims: 2, lon, lat }));
  press('guard-place');
  press('guard-place');
  await expect.poll(() => document.body.innerText).toContain(reads);
  expect(before - pool()).toBe(pays);
});
