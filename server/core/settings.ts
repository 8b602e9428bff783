import { PUBLIC_WEATHER } from '../../src/foundation/config/deployment';
import type { Settings } from './game';

const given = (name: keyof Settings, value: string | undefined) => (value ? { [name]: value } : {});

/** Under the names that the page is built with. */
export const clientIdsFromEnv = (env: NodeJS.ProcessEnv = process.env): Partial<Settings> => ({
  ...given('googleClientId', env['KESTRINE_GOOGLE_CLIENT_ID']),
  ...given('appleClientId', env['KESTRINE_APPLE_CLIENT_ID']),
});

/** Not set, it is the public service; empty, the weather is invented. */
export const weatherUrlFromEnv = (env: NodeJS.ProcessEnv = process.env) =>
  env['KESTRINE_WEATHER_URL'] ?? PUBLIC_WEATHER;

/** What the command line gives in the environment; an empty value counts as none. */
export function settingsFromEnv(env: NodeJS.ProcessEnv = process.env): Settings {
  return {
    dataFolder: env['KESTRINE_DATA'] || 'data',
    pageUrl: env['KESTRINE_PAGE'] || 'http://localhost:8080/',
    confirmEmail: env['KESTRINE_CONFIRM_EMAIL'] === '1',
    testMode: env['KESTRINE_TEST'] === '1',
    weatherUrl: weatherUrlFromEnv(env),
    ...clientIdsFromEnv(env),
    ...given('proxy', env['KESTRINE_PROXY']),
    ...given('mapSecret', env['KESTRINE_MAP_SECRET']),
  };
}

/** Where the server listens: on this machine only, unless told otherwise. */
export function addressFromEnv(env: NodeJS.ProcessEnv = process.env): { host: string; port: number } {
  return { host: env['KESTRINE_HOST'] || '127.0.0.1', port: Number(env['KESTRINE_PORT'] || 8081) };
}
