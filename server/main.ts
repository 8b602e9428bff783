import { run } from './core/run';
import { addressFromEnv, settingsFromEnv } from './core/settings';
import { createGameServer } from './server';

await run(async () => {
  const { app } = createGameServer(settingsFromEnv());
  console.log(`The game server answers at ${await app.listen({ port: 8081, ...addressFromEnv() })}`);
  return app;
});
