import type { ServerPart } from '../core/game';
import { linkRoutes } from './links';
import { meRoutes } from './me';
import { registerRoutes } from './register';
import { SESSIONS } from './sessions';
import { signInRoutes } from './signin';
import { ACCOUNTS } from './store';
import { TICKETS } from './tickets';

/** Who the players are: registration, sign-in, and what they change about themselves. */
export const accounts: ServerPart = {
  tables: [...ACCOUNTS, ...SESSIONS, TICKETS],
  routes(app, game) {
    for (const add of [signInRoutes, registerRoutes, linkRoutes, meRoutes]) add(app, game);
  },
};
