import type { ServerPart } from '../core/game';
import { signedQuery } from '../maps/signing';
import { devices } from './devices';
import { errors } from './errors';
import { sharedForecasts } from './forecasts';
import { gameSettings, noticeFor } from './settings';
import { inventForecast } from './weather';

const TOKEN_SECONDS = 3600;

const degrees = (most: number) => ({ type: 'number', minimum: -most, maximum: most });
const POSITION = { type: 'object', required: ['lat', 'lon'], properties: { lat: degrees(90), lon: degrees(180) } };
const MAP_PATH = {
  type: 'object',
  required: ['path'],
  properties: { path: { type: 'string', pattern: '^/[a-z]{2}\\.map$' } },
};
const LANGUAGE = { type: 'object', properties: { lang: { type: 'string', maxLength: 20, default: 'en' } } };

/** The game's settings, the weather and the signed addresses of maps; also the devices' notifications and errors. */
export const world: ServerPart = {
  tables: [...devices.tables, ...errors.tables],

  routes(app, game) {
    devices.routes(app, game);
    errors.routes(app, game);
    // Makes `game.json`, so that an administrator finds it from the first start on.
    gameSettings(game);

    app.get('/health', () => ({ ok: true }));

    app.get<{ Querystring: { lang: string } }>('/game', { schema: { querystring: LANGUAGE } }, (request) => {
      const settings = gameSettings(game);
      const { weather, season, leaderboard } = settings;
      return { weather, season, leaderboard, notice: noticeFor(settings, request.query.lang) };
    });

    const { weatherUrl } = game.settings;
    const forecasts = weatherUrl ? sharedForecasts(weatherUrl, game) : undefined;
    app.get<{ Querystring: { lat: number; lon: number } }>(
      '/weather',
      { schema: { querystring: POSITION } },
      ({ query, ip }) => forecasts?.(query, ip) ?? inventForecast(game.now() / 1000, query.lat, query.lon),
    );

    app.get<{ Querystring: { path: string } }>('/maps/token', { schema: { querystring: MAP_PATH } }, ({ query }) => {
      const { mapSecret } = game.settings;
      const expires = Math.floor(game.now() / 1000) + TOKEN_SECONDS;
      return { query: mapSecret ? signedQuery(query.path, expires, mapSecret) : '', expires };
    });
  },
};
