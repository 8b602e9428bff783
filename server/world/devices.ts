import type { DeviceRegistration, NotifyPrefs } from '../../src/foundation/client/wire';
import type { Game, ServerPart } from '../core/game';

/** The account's switches for news of its places; both are on until the player turns them off. */
export function notifyPrefs(game: Game, accountId: string): NotifyPrefs {
  const stored = game.db.get<{ email: number; push: number }>('SELECT email, push FROM notify WHERE account = ?', [
    accountId,
  ]);
  // This server has no push service behind it.
  return { email: stored?.email !== 0, push: stored?.push !== 0, push_available: false };
}

/** Whether the account was the last to sign in on this device. */
export const isDeviceOf = (game: Game, accountId: string, deviceId: string): boolean =>
  game.db.get('SELECT id FROM devices WHERE id = ? AND account = ?', [deviceId, accountId]) !== undefined;

const SWITCHES = {
  type: 'object',
  minProperties: 1,
  properties: { email: { type: 'boolean' }, push: { type: 'boolean' } },
};

const DEVICE = {
  type: 'object',
  required: ['device_id', 'platform'],
  properties: {
    device_id: { type: 'string', pattern: '^[A-Za-z0-9_-]{8,64}$' },
    platform: { enum: ['ios', 'android', 'web'] },
    app_version: { type: 'string', maxLength: 64, default: '' },
    push_token: { type: 'string', maxLength: 4096, default: '' },
  },
};

/** How players get news outside of the game: the notification switches and the devices. */
export const devices: ServerPart = {
  tables: [
    `CREATE TABLE IF NOT EXISTS notify (
      account TEXT PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
      email INTEGER NOT NULL,
      push INTEGER NOT NULL
    ) STRICT`,
    `CREATE TABLE IF NOT EXISTS devices (
      id TEXT PRIMARY KEY,
      account TEXT NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
      platform TEXT NOT NULL,
      app_version TEXT NOT NULL,
      push_token TEXT NOT NULL
    ) STRICT`,
    'CREATE INDEX IF NOT EXISTS devices_of_account ON devices (account)',
  ],

  routes(app, game) {
    // The device itself isn't forgotten, so that the player can sign in on it while strangers guess the password.
    game.onSignOut.push(({ id }, deviceId) =>
      game.db.run("UPDATE devices SET push_token = '' WHERE id = ? AND account = ?", [deviceId, id]),
    );

    app.get('/me/notify', (request) => notifyPrefs(game, game.requirePlayer(request).id));

    app.put<{ Body: Partial<NotifyPrefs> }>('/me/notify', { schema: { body: SWITCHES } }, (request) => {
      const { id } = game.requirePlayer(request);
      const { email, push } = { ...notifyPrefs(game, id), ...request.body };
      game.db.run('INSERT OR REPLACE INTO notify (account, email, push) VALUES (?, ?, ?)', [
        id,
        Number(email),
        Number(push),
      ]);
      return notifyPrefs(game, id);
    });

    app.put<{ Body: DeviceRegistration }>('/me/devices', { schema: { body: DEVICE } }, (request) => {
      const { id } = game.requirePlayer(request);
      const { device_id, platform, app_version, push_token } = request.body;
      // A device belongs to whoever signed in on it last, also when the one before never signed out.
      game.db.run(
        'INSERT OR REPLACE INTO devices (id, account, platform, app_version, push_token) VALUES (?, ?, ?, ?, ?)',
        [device_id, id, platform, app_version, push_token],
      );
      return { device: { device_id, platform, app_version, push_token } };
    });
  },
};
