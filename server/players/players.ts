import type { ServerPart } from '../core/game';
import { avatar } from './avatar';
import { chronicle } from './chronicle';
import { inbox } from './inbox';
import { inventory } from './inventory';
import { progress } from './progress';
import { wipes } from './wipes';

const PARTS = [progress, inventory, avatar, chronicle, inbox, wipes];

/** Stores what a player has earned, so that the same game continues on another device. */
export const players: ServerPart = {
  tables: PARTS.flatMap((part) => part.tables),

  routes(app, game) {
    for (const part of PARTS) part.routes(app, game);
  },
};
