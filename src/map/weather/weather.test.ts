/*
 * Runs `Weather` against a fake server, store and clock, to pin down whom it asks, when it asks
 * and what it keeps. `refresh` resolves to true when new weather arrived, and to false when none
 * was due, the request failed or a pause was on. A second `start()` finds what the first one
 * stored.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { fakeServer, type Answer } from '../../foundation/testing/fakeserver';
import { fakeStore } from '../../foundation/testing/fakestore';
import { Weather, type WeatherOptions } from './weather';

const MINUTE = 60_000;
const HOME = [19.0832, 47.4979] as const;
const RAIN: Answer = [200, { current: { weather_code: 63, cloud_cover: 90 } }];

let answer: Answer | Promise<Answer>;
let sent: ReturnType<typeof fakeServer>;
let log: ReturnType<typeof vi.spyOn>;

beforeEach(() => {
  vi.useFakeTimers({ now: 1_800_000_000_000 });
  fakeStore();
  answer = RAIN;
  // The function reads `answer` when it is called, so a test can change the reply midway.
  sent = fakeServer(() => answer);
  log = vi.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

const start = (options?: WeatherOptions) => new Weather(CONFIG.weather, options);

// The service gets two decimals and the game server one: 19.0832 becomes 19.08 or 19.1. In the
// last row `szerver` throws, and the service steps in.
test.each([
  ['the service, with two decimals', undefined, '?latitude=47.50&longitude=19.08&current='],
  ['the game server', () => 'https://game.example/weather', '/weather?lat=47.5&lon=19.1'],
  ['an address with a query', () => 'https://game.example/?to=weather', '/?to=weather&lat=47.5&lon=19.1'],
  ['the service, when the address fails', () => JSON.parse('{') as string, '?latitude=47.50&longitude=19.08&current='],
])('asks %s', async (_, szerver, url) => {
  const weather = start(szerver && { szerver });
  expect(await weather.refresh(...HOME)).toBe(true);
  expect(sent[0]?.url).toContain(url);
  expect(weather.data).toMatchObject({ lon: 19.08, lat: 47.5 });
});

test('one request serves all who ask at once, and a new start', async () => {
  const weather = start();
  expect(await Promise.all([weather.refresh(...HOME), weather.refresh(...HOME)])).toEqual([true, true]);
  expect(sent).toHaveLength(1);
  expect(start().conditions()).toMatchObject({ rain: 0.75, cloudCover: 0.9 });
});

// A shift of 0.09 degrees north is about 10 km, 0.27 about 30. With the clock set back, the record
// seems to come from the future, and its negative age must not pass as fresh.
test.each([
  ['5 hours and 10 km later', 300, 0.09, false],
  ['7 hours later', 420, 0, true],
  ['30 km away', 0, 0.27, true],
  ['after the clock was set back by a day', -1440, 0, true],
])('refreshing %s', async (_, minutes, north, due) => {
  const weather = start();
  await weather.refresh(...HOME);
  vi.setSystemTime(Date.now() + minutes * MINUTE);
  expect(await weather.refresh(HOME[0], HOME[1] + north)).toBe(due);
});

test('a failure keeps the old weather and pauses the requests', async () => {
  const weather = start();
  await weather.refresh(...HOME);
  vi.advanceTimersByTime(420 * MINUTE);
  answer = [503];
  expect(await weather.refresh(...HOME)).toBe(false);
  expect(log).toHaveBeenCalledWith('időjárás:', 'HTTP 503');
  // `RAIN` has no forecast slots, so its weather doesn't run out after seven hours.
  expect(weather.conditions().rain).toBe(0.75);
  answer = RAIN;
  vi.advanceTimersByTime(5 * MINUTE);
  // The server would answer again, but 5 minutes after the failure the pause still holds; at 11
  // minutes it is over.
  expect(await weather.refresh(...HOME)).toBe(false);
  vi.advanceTimersByTime(6 * MINUTE);
  expect(await weather.refresh(...HOME)).toBe(true);
});

test('a silent service is given up', async () => {
  vi.stubGlobal('fetch', (_url: string, { signal }: RequestInit) => {
    return new Promise((_, fail) => signal?.addEventListener('abort', () => fail(new Error('aborted'))));
  });
  const asked = start().refresh(...HOME);
  // The clock moves with no `await` after the call, so the time limit must already be running by
  // then, or the promise would never settle.
  vi.advanceTimersByTime(6000);
  expect(await asked).toBe(false);
  expect(log).toHaveBeenCalledWith('időjárás:', 'időtúllépés');
});

test('an older record is drawn but not fresh; a damaged one counts as none', () => {
  const old = { v: 1, fetchedAt: Date.now(), lon: 19, lat: 47, code: 71, cloudCover: 1, precipitation: 0 };
  fakeStore({ 'kestrine.weather': JSON.stringify(old) });
  expect([start().conditions().snow, start().isFresh()]).toEqual([0.5, false]);
  // The JSON breaks off and can't be parsed. With no record the age is `Infinity`, so it can't
  // pass for a recent one.
  fakeStore({ 'kestrine.weather': '{"v":2,' });
  expect([start().data, start().daypart(), start().ageHours()]).toEqual([null, null, Infinity]);
});
