import { run } from '../core/run';
import { addressFromEnv, mapsFolderOf, settingsFromEnv } from '../core/settings';
import { createMapHost } from './host';

await run(async () => {
  const settings = settingsFromEnv();
  const host = createMapHost({ folder: mapsFolderOf(settings), secret: settings.mapSecret });
  console.log(`The map host answers at ${await host.listen({ port: 8082, ...addressFromEnv() })}`);
  return host;
});
