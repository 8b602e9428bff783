/*
 * Follows an answer of the weather service from `readForecast` to what is drawn: the strength of
 * rain and snow, the forecast slot for a time, and the part of the day. Times are counted from a
 * fixed midnight, so no result depends on the clock.
 */
import { expect, test } from 'vitest';
import { conditionsAt, daypartAt, decodeCode, momentAt, NEUTRAL } from './conditions';
import { readForecast } from './data';

// The rate counts as a share of 3 mm/h: 2 mm/h lifts code 61 from 0.55 to 2/3, and 40 is capped at
// 1. Code 3 names no rain, so 5 mm/h changes nothing.
test.each([
  ['overcast stays dry', 3, 5, {}],
  ['fog', 45, 0, { fog: true }],
  ['dense drizzle', 55, 0, { rain: 0.65 }],
  ['rain', 63, 0, { rain: 0.75 }],
  ['slight rain that pours', 61, 2, { rain: 2 / 3 }],
  ['a cloudburst is full strength', 65, 40, { rain: 1 }],
  ['heavy snow', 75, 0, { snow: 0.9 }],
  ['a thunderstorm with hail', 99, 0, { rain: 0.9, thunder: true }],
])('%s', (_, code, rate, drawn) => {
  expect(decodeCode(code, rate)).toEqual({ rain: 0, snow: 0, fog: false, thunder: false, code, ...drawn });
});

const DAY = 86_400;
const MIDNIGHT = 20_000 * DAY;
const hour = (text: string) => {
  const [hours, minutes] = text.split(':').map(Number);
  return MIDNIGHT + Number(hours) * 3600 + Number(minutes) * 60;
};

const asked = { fetchedAt: MIDNIGHT * 1000, lon: 19, lat: 47.5 };
const forecast = (sunrise: string, sunset: string) =>
  readForecast({ daily: { sunrise: [hour(sunrise)], sunset: [hour(sunset)] } }, asked);
const equinox = forecast('06:00', '18:00');
const midsummer = forecast('04:45', '20:45');

// With 45 minutes of dusk, the equinox has night until 05:15, dusk until 06:45 and day until
// 17:15. The last row lies 18.75 hours after the stored noon of 12:45, which rounds to one day
// back.
test.each([
  ['05:10', equinox, 0, 'night'],
  ['05:20', equinox, 0, 'dusk'],
  ['06:50', equinox, 0, 'day'],
  ['17:20', equinox, 0, 'dusk'],
  ['18:50', equinox, 0, 'night'],
  ['20:00', equinox, 1, 'night'],
  ['12:00', equinox, -2, 'day'],
  // The next morning, by the sunrise and sunset of the day before.
  ['05:20', equinox, 1, 'dusk'],
  ['07:30', midsummer, 1, 'day'],
])('the part of the day at %s', (time, data, days, part) => {
  expect(daypartAt(data, hour(time) + days * DAY, 45)).toBe(part);
});

test('the weather follows the forecast, and ends with it', () => {
  const time = Array.from({ length: 36 }, (_, i) => MIDNIGHT + i * 900);
  const data = readForecast(
    {
      current: { weather_code: 3, cloud_cover: 80, precipitation: 0.2, interval: 900, wind_speed_10m: 7 },
      minutely_15: { time, weather_code: time.map((_, i) => (i === 1 ? 61 : 3)), precipitation: [null, 0.5] },
    },
    asked,
  );
  const slots = [-5, 899, 900, 36 * 900 - 1, 36 * 900].map((s) => momentAt(data, MIDNIGHT + s)?.slot);
  expect(slots).toEqual([0, 0, 1, 35, undefined]);
  // Slot 1 brings 0.5 mm in 900 s, which is 2 mm/h. Cloud and wind come from `current`, as slots
  // don't hold them.
  expect(conditionsAt(data, MIDNIGHT + 900)).toMatchObject({ cloudCover: 0.8, rain: 2 / 3, wind: 7, code: 61 });
  expect(conditionsAt(data, MIDNIGHT + 36 * 900)).toEqual(NEUTRAL);
});

// None of these yields a band: the start time or the codes are missing, or the step is 0. The
// current weather then has no end and still holds a day later.
test.each([undefined, {}, { time: [], weather_code: [] }, { time: [5, 5], weather_code: [1, 1] }, { time: [5] }])(
  'with forecast %o the current weather stays',
  (minutely_15) => {
    const data = readForecast({ current: { weather_code: 61, precipitation: 0.5, interval: 900 }, minutely_15 }, asked);
    expect(momentAt(data, MIDNIGHT + DAY)).toEqual({ code: 61, rate: 2, slot: -1 });
  },
);
