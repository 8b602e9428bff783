import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CONFIG } from '../foundation/config/config';

const MB = 2 ** 20;
const answers = vi.fn<() => Promise<Response>>();
let service: typeof import('./service');

beforeEach(async () => {
  vi.useFakeTimers();
  vi.stubGlobal('location', new URL('https://kestrine.example/play/?v=1'));
  vi.stubGlobal('fetch', answers.mockReset());
  vi.resetModules();
  service = await import('./service');
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const offered = () => [service.mapCodes(), service.mapSize('hu')];
const BUILT_IN = [CONFIG.maps.available, CONFIG.maps.sizesMB.hu];

test('the map host’s list decides, except invalid entries', async () => {
  const list = { li: 5 * MB, hu: '7', at: -1, cz: 1.5, LI: 3, built: 2026 };
  answers.mockImplementation(async () => Response.json(list));
  await service.askMapHost();
  expect(offered()).toEqual([['li'], undefined]);
  expect(service.mapSize('li')).toBe(5);
  expect([await service.vanTerkep('li'), await service.vanTerkep('hu')]).toEqual([true, false]);

  answers.mockRejectedValue(new TypeError('Failed to fetch'));
  await service.askMapHost();
  expect(service.mapCodes()).toEqual(['li']);
  answers.mockImplementation(async () => Response.json({}));
  await service.askMapHost();
  expect(service.mapCodes()).toEqual([]);
});

test.each([
  ['its page', () => new Response('<!doctype html>')],
  ['an error', () => Response.json({ li: MB }, { status: 404 })],
  ['an error that calls itself a success', () => Response.json({ error: { code: 'not_found' } })],
  ['something huge', () => Response.json({ li: MB, more: 'x'.repeat(MB) })],
])('a host that answers with %s has no list', async (_, answer) => {
  answers.mockImplementation(async () => answer());
  await service.askMapHost();
  expect(offered()).toEqual(BUILT_IN);
  expect(await service.vanTerkep('hu')).toBe(true);
});

test('only the first query waits for a silent map host, whose late list still counts', async () => {
  let answer: ((response: Response) => void) | undefined;
  answers.mockImplementation(() => new Promise((resolve) => void (answer = resolve)));
  const first = service.vanTerkep('hu');
  await vi.advanceTimersByTimeAsync(6000);
  expect(await first).toBe(true);
  expect(await service.vanTerkep('hu')).toBe(true);
  expect(answers).toHaveBeenCalledOnce();

  answer?.(Response.json({ li: MB }));
  await expect.poll(() => service.mapCodes()).toEqual(['li']);
  vi.advanceTimersByTime(60_000);
  void service.vanTerkep('li');
  expect(answers).toHaveBeenCalledTimes(2);
});
