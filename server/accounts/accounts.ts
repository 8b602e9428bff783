import type { ServerPart } from '../core/game';
import { linkRoutes } from './links';
import { meRoutes } from './me';
import { registerRoutes } from './register';
import { SESSIONS } from './sessions';
import { signInRoutes } from './signin';
import { ACCOUNTS } from './store';
import { TICKETS } from './tickets';

/** The players' accounts: registration, sign-in, and what players change about themselves. */
export const accounts: ServerPart = {
  tables: [...ACCOUNTS, ...SESSIONS, TICKETS],
  routes(app, game) {
    for (const add of [signInRoutes, registerRoutes, linkRoutes, meRoutes]) add(app, game);
  },
};
