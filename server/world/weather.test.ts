import { expect, test } from 'vitest';
import { forecast, skyAt, weatherCode, type Sky } from './weather';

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
  const { current, minutely_15: slots } = forecast(now, 47, 17.6);
  expect(slots.time[0]).toBe(now - 300);
  expect([slots.time.length, slots.weather_code.length, slots.precipitation.length]).toEqual([36, 36, 36]);
  expect(slots.weather_code[0]).toBe(current.weather_code);
  expect(forecast(now + 8 * 900, 47, 17.6).current.weather_code).toBe(slots.weather_code[8]);
});
