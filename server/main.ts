import { addressFromEnv, settingsFromEnv } from './core/settings';
import { createGameServer } from './server';

const { app } = createGameServer(settingsFromEnv());
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void app.close());
console.log(`The game server answers at ${await app.listen(addressFromEnv())}`);
