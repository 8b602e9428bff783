import packageJson from '../../package.json' with { type: 'json' };
import { type Deployment, PUBLIC_WEATHER } from '../../src/foundation/config/deployment.ts';

/** Where the packaged game finds its services; each address is a setting of the environment. */
export const deploymentFromEnv = (env: NodeJS.ProcessEnv = process.env): Omit<Deployment, 'stamp'> => ({
  version: packageJson.version,
  mapsUrl: env['KESTRINE_MAPS_URL'] ?? '',
  apiUrl: env['KESTRINE_API_URL'] ?? '',
  modelsUrl: env['KESTRINE_MODELS_URL'] ?? '',
  weatherUrl: env['KESTRINE_WEATHER_URL'] ?? PUBLIC_WEATHER,
  siteUrl: env['KESTRINE_SITE_URL'] ?? '',
  googleClientId: env['KESTRINE_GOOGLE_CLIENT_ID'] ?? '',
  appleClientId: env['KESTRINE_APPLE_CLIENT_ID'] ?? '',
  appleRedirect: env['KESTRINE_APPLE_REDIRECT'] ?? '',
});
