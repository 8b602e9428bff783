import type { SundayClaimAnswer } from '../../src/foundation/client/wire';
import { SUNDAY_BLESSING } from '../../src/foundation/config/config.play';
import type { ServerPart } from '../core/game';
import { text } from '../players/fields';
import { blessingDay, localTime } from './rules';

interface Claim {
  tz: string;
  now?: string;
}

/** Gold for those who come to church on Sunday morning, once for each account and local day. */
export const blessing: ServerPart = {
  tables: [
    `CREATE TABLE IF NOT EXISTS blessings (
      account TEXT NOT NULL REFERENCES accounts (id) ON DELETE CASCADE,
      day TEXT NOT NULL,
      PRIMARY KEY (account, day)
    ) STRICT`,
  ],

  routes(app, game) {
    const properties = { tz: { ...text(60), default: '' }, now: text(40) };
    const schema = { body: { type: 'object', properties } };
    app.post<{ Body: Claim }>('/sunday/claim', { schema }, (request): SundayClaimAnswer => {
      const player = game.requirePlayer(request);
      const { tz, now } = request.body;
      const day = blessingDay((game.settings.testMode && now) || localTime(game.now(), tz));
      if (!day) return { ok: false, reason: 'closed' };
      const sql = 'INSERT INTO blessings (account, day) VALUES (?, ?) ON CONFLICT DO NOTHING';
      const isFirst = game.db.run(sql, [player.id, day]) > 0;
      return isFirst ? { ok: true, coins: SUNDAY_BLESSING.coins } : { ok: false, reason: 'claimed' };
    });
  },
};
