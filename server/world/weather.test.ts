import { once } from 'node:events';
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest';
import { testServer } from '../testing';
import { cellMiddle } from './cells';
import { sharedForecasts } from './forecasts';
import { inventForecast, skyAt, weatherCode, type Sky } from './weather';

const fair: Sky = { cloud: 0, wet: 0, showery: false, thunder: false, fog: false, temperature: 15, wind: 5 };

test.each<[string, Partial<Sky>, number]>([
  ['a clear sky', {}, 0],
  ['an overcast one', { cloud: 1 }, 3],
  ['fog', { fog: true, cloud: 1 }, 45],
  ['fog with rime', { fog: true, temperature: -2 }, 48],
  ['drizzle', { wet: 0.3 }, 53],
  ['steady rain', { wet: 3 }, 63],
  ['the same as snow', { wet: 3, temperature: -1 }, 73],
  ['a violent shower', { wet: 9, showery: true }, 82],
  ['a snow shower', { wet: 1, showery: true, temperature: 0 }, 85],
  ['a storm', { wet: 6, showery: true, thunder: true }, 95],
])('%s', (_, sky, code) => expect(weatherCode({ ...fair, ...sky })).toBe(code));

test.each([
  ['inland Europe', 47.05, 17.62],
  ['the far south', -45, 170],
])('a year in %s has its seasons', (_, lat, lon) => {
  const hours = Array.from({ length: 365 * 24 }, (_, hour) => Date.UTC(2026, 0, 1, hour) / 1000);
  const warmest = lat > 0 ? [5, 6, 7] : [11, 0, 1];
  const summer = { snow: 0, storm: 0, rain: 0, degrees: 0, hours: 0 };
  const rest = { ...summer };
  for (const at of hours) {
    const season = warmest.includes(new Date(at * 1000).getUTCMonth()) ? summer : rest;
    const sky = skyAt(at, lat, lon);
    const code = weatherCode(sky);
    season.snow += Number([71, 73, 75, 85, 86].includes(code));
    season.storm += Number(code === 95);
    season.rain += Number(sky.wet > 0);
    season.degrees += sky.temperature;
    season.hours += 1;
  }
  expect(summer.snow).toBe(0);
  expect(rest.snow).toBeGreaterThan(20);
  expect(summer.storm).toBeGreaterThan(10);
  expect(summer.rain / summer.hours).toBeGreaterThan(0.05);
  expect(summer.rain / summer.hours).toBeLessThan(0.25);
  expect(summer.degrees / summer.hours - rest.degrees / rest.hours).toBeGreaterThan(8);
});

test('a forecast begins with the quarter of an hour that is running, and holds when its time comes', () => {
  const now = Date.UTC(2026, 3, 10, 8, 20) / 1000;
  const { current, minutely_15: slots } = inventForecast(now, 47, 17.6);
  expect(slots.time[0]).toBe(now - 300);
  expect([slots.time.length, slots.weather_code.length, slots.precipitation.length]).toEqual([36, 36, 36]);
  expect(slots.weather_code[0]).toBe(current.weather_code);
  expect(inventForecast(now + 8 * 900, 47, 17.6).current.weather_code).toBe(slots.weather_code[8]);
});

const STORM = {
  current: {
    weather_code: 95,
    cloud_cover: 100,
    precipitation: 2.5,
    temperature_2m: 17.5,
    wind_speed_10m: 40,
    interval: 900,
  },
  minutely_15: { time: [1_780_308_000, 1_780_308_900], weather_code: [95, 61], precipitation: [2.5, null] },
  daily: { sunrise: [1_780_281_000], sunset: [1_780_338_000] },
};
const storm = (response: ServerResponse) =>
  response.end(JSON.stringify({ ...STORM, elevation: 200, current: { ...STORM.current, time: 1_780_308_000 } }));

/** What the weather service does with a request, and the requests that it got. */
let answer: (response: ServerResponse) => unknown = storm;
const asked: string[] = [];
const service = createServer((request, response) => {
  asked.push(request.url ?? '');
  answer(response);
}).listen(0, '127.0.0.1');
await once(service, 'listening');
const weatherUrl = `http://127.0.0.1:${(service.address() as AddressInfo).port}`;

beforeEach(() => {
  answer = storm;
  asked.length = 0;
});
afterEach(() => void vi.restoreAllMocks());
afterAll(() => {
  service.closeAllConnections();
  service.close();
});

test('players of one place and hour share what the weather service says', async () => {
  const { app, clock } = testServer({ weatherUrl });
  const get = async (query: string) => (await app.inject(`/weather?${query}`)).json<unknown>();
  const atOnce = await Promise.all([get('lat=47.1&lon=17.5'), get('lat=47.2&lon=17.7')]);
  expect([...atOnce, await get('lat=47.1&lon=17.8')]).toEqual([STORM, STORM, STORM]);
  expect(asked).toEqual([expect.stringContaining('/v1/forecast?latitude=47.17&longitude=17.64&current=weather_code,')]);

  clock.now += 3_600_000;
  await get('lat=47.1&lon=17.8');
  expect(asked).toHaveLength(2);
  await app.close();
});

test.each<[string, typeof answer]>([
  ['is gone', (response) => response.destroy()],
  ['is silent', (response) => response],
  ['stops in mid-answer', (response) => response.write('{"current":')],
  ['has a fault', (response) => storm(response.writeHead(500))],
  ['talks nonsense', (response) => response.end('<html>')],
  ['tells no weather', (response) => response.end('{"current":{"weather_code":"bad"}}')],
  ['says too much', (response) => response.end(JSON.stringify({ ...STORM, more: 'x'.repeat(100_000) }))],
])('a weather service that %s is left alone for a while', async (_, failing) => {
  const told = vi.spyOn(console, 'error').mockImplementation(() => {});
  const { app, game, clock } = testServer();
  // Short for a test, but long enough for a good answer on a slow machine.
  const forecasts = sharedForecasts(weatherUrl, game, 2000);
  const at = (lat: number) => forecasts({ lat, lon: 17 }, 'anna');
  answer = failing;
  for (const lat of [47, 47, 48, 49, 50, 51]) await expect(at(lat)).rejects.toMatchObject({ status: 503 });
  expect(asked).toHaveLength(3);
  expect(told).toHaveBeenCalledOnce();

  answer = storm;
  clock.now += 60_000;
  expect(await Promise.all([at(47), at(47)])).toEqual([STORM, STORM]);
  expect(await at(51)).toEqual(STORM);
  await app.close();
});

test('one visitor has only so many places looked up, and goes on with those that are known', async () => {
  const { app } = testServer({ weatherUrl });
  const status = async (lon: number) => (await app.inject(`/weather?lat=0&lon=${lon}`)).statusCode;
  for (let lon = 0; lon < 150; lon += 0.5) expect(await status(lon)).toBe(200);
  expect([await status(150), await status(0)]).toEqual([429, 200]);
  await app.close();
});

test.each([0, 47.05, -62, 80, 89])('at %d° the weather is asked for every 30 km, also over the date line', (lat) => {
  const places = Array.from({ length: 3601 }, (_, i) => cellMiddle({ lat, lon: i / 10 - 180 }));
  const middles = [...new Set(places.map(({ lon }) => lon))];
  const kmPerDegree = 111.3 * Math.cos((lat * Math.PI) / 180);
  for (const [i, lon] of middles.entries()) {
    const next = middles[i + 1] ?? (middles[0] ?? 0) + 360;
    expect(Math.abs((next - lon) * kmPerDegree - 30)).toBeLessThan(3);
  }
  expect(Math.abs((places[0]?.lat ?? 0) - lat) * 111).toBeLessThan(15.5);
});
