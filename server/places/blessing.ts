import type { SundayClaimAnswer } from '../../src/foundation/client/wire';
import { SUNDAY_BLESSING } from '../../src/foundation/config/config.play';
import { addColumn } from '../core/database';
import type { ServerPart } from '../core/game';
import { text } from '../players/fields';
import { blessingDay, localTime } from './rules';

interface Claim {
  tz: string;
  /** Identifies the claim: it stays the same when the device asks again because no answer came. */
  id: string;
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
    (db) => void addColumn(db, 'blessings', 'claim', "TEXT NOT NULL DEFAULT ''"),
  ],

  routes(app, game) {
    const properties = { tz: { ...text(60), default: '' }, id: { ...text(64), default: '' }, now: text(40) };
    const schema = { body: { type: 'object', properties } };
    app.post<{ Body: Claim }>('/sunday/claim', { schema }, (request): SundayClaimAnswer => {
      const player = game.requirePlayer(request);
      const { tz, id, now } = request.body;
      const day = blessingDay((game.settings.testMode && now) || localTime(game.now(), tz));
      if (!day) return { ok: false, reason: 'closed' };
      const claim = [player.id, day, id];
      const isFirst =
        game.db.run('INSERT INTO blessings (account, day, claim) VALUES (?, ?, ?) ON CONFLICT DO NOTHING', claim) > 0;
      const sql = "SELECT day FROM blessings WHERE account = ? AND day = ? AND claim = ? AND claim <> ''";
      return isFirst || game.db.get(sql, claim)
        ? { ok: true, coins: SUNDAY_BLESSING.coins }
        : { ok: false, reason: 'claimed' };
    });
  },
};
