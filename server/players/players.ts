import type { ServerPart } from '../core/game';
import { releaseAll } from '../places/holdings';
import { avatar } from './avatar';
import { chronicle } from './chronicle';
import { inbox } from './inbox';
import { inventory } from './inventory';
import { progress } from './progress';

const PARTS = [progress, inventory, avatar, chronicle, inbox];

/** What a player has earned, kept so that the same game goes on on another device. */
export const players: ServerPart = {
  tables: PARTS.flatMap((part) => part.tables),

  routes(app, game) {
    for (const part of PARTS) part.routes(app, game);

    app.delete('/me/data', (request, reply) => {
      const { id } = game.requirePlayer(request);
      game.db.transaction(() => {
        releaseAll(game, id);
        // The row stays, so that the sequence goes on rising.
        game.db.run('UPDATE progress SET state = NULL, seq = seq + 1 WHERE account = ?', [id]);
        for (const table of ['bags', 'avatars', 'chronicle', 'inbox']) {
          game.db.run(`DELETE FROM ${table} WHERE account = ?`, [id]);
        }
      });
      return reply.code(204).send();
    });
  },
};
