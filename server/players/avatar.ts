import type { AvatarAnswer } from '../../src/foundation/client/wire';
import type { ServerPart } from '../core/game';
import { Refusal } from '../core/refusal';
import { iso, text } from './fields';

interface Avatar {
  builtin: string | null;
  data: string | null;
  updated_at: number;
}

type Upload = { builtin: string; data?: undefined } | { data: string; builtin?: undefined };

const UPLOAD = {
  type: 'object',
  properties: {
    builtin: { ...text(40), pattern: '^[A-Za-z0-9_-]+$' },
    data: { ...text(900_000), pattern: '^data:image/jpeg;base64,[A-Za-z0-9+/]+={0,2}$' },
  },
  oneOf: [{ required: ['builtin'] }, { required: ['data'] }],
};

export const avatar: ServerPart = {
  tables: [
    `CREATE TABLE IF NOT EXISTS avatars (
      account TEXT PRIMARY KEY REFERENCES accounts (id) ON DELETE CASCADE,
      builtin TEXT,
      data TEXT,
      updated_at INTEGER NOT NULL
    ) STRICT`,
  ],

  routes(app, game) {
    app.get('/me/avatar', (request): AvatarAnswer => {
      const player = game.requirePlayer(request);
      const picture = game.db.get<Avatar>('SELECT * FROM avatars WHERE account = ?', [player.id]);
      if (!picture) throw new Refusal(404, 'not_found');
      const { builtin, data } = picture;
      return { avatar: { ...(builtin ? { builtin } : { data_url: data ?? '' }), updated_at: iso(picture.updated_at) } };
    });

    app.put<{ Body: Upload }>('/me/avatar', { schema: { body: UPLOAD } }, (request): AvatarAnswer => {
      const player = game.requirePlayer(request);
      const { builtin = null, data = null } = request.body;
      const now = game.now();
      game.db.run('INSERT OR REPLACE INTO avatars (account, builtin, data, updated_at) VALUES (?, ?, ?, ?)', [
        player.id,
        builtin,
        data,
        now,
      ]);
      return { avatar: { updated_at: iso(now) } };
    });
  },
};
