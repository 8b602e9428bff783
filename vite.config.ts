import { defineConfig } from 'vite';
import packageJson from './package.json' with { type: 'json' };
import { type Deployment, PUBLIC_WEATHER } from './src/foundation/config/deployment.ts';
import { dividedEngine } from './tools/build/engine.ts';
import { lastingFiles } from './tools/build/lasting.ts';
import { modelList } from './tools/build/models.ts';
import { offlineWorker } from './tools/build/offline.ts';

const stamp = new Date().toISOString().replace(/\D/g, '').slice(0, 12);

/** Where the packaged game finds its services; each address is a setting of the environment. */
const deployment: Deployment = {
  stamp,
  version: packageJson.version,
  mapsUrl: process.env.KESTRINE_MAPS_URL ?? '',
  apiUrl: process.env.KESTRINE_API_URL ?? '',
  modelsUrl: process.env.KESTRINE_MODELS_URL ?? '',
  weatherUrl: process.env.KESTRINE_WEATHER_URL ?? PUBLIC_WEATHER,
  siteUrl: process.env.KESTRINE_SITE_URL ?? '',
  googleClientId: process.env.KESTRINE_GOOGLE_CLIENT_ID ?? '',
  appleClientId: process.env.KESTRINE_APPLE_CLIENT_ID ?? '',
  appleRedirect: process.env.KESTRINE_APPLE_REDIRECT ?? '',
};

export default defineConfig({
  // Relative, so that the game also runs from a folder and inside the installed app.
  base: './',
  define: {
    __DEPLOYMENT__: JSON.stringify(deployment),
  },
  plugins: [dividedEngine(), modelList(), offlineWorker(deployment), lastingFiles()],
  worker: { format: 'es' },
  // The 3D engine comes as one piece, after the first screens.
  build: { target: 'es2022', reportCompressedSize: true, chunkSizeWarningLimit: 1000 },
});
