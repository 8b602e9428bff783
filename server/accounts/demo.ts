import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Game } from '../core/game';
import { NO_MAILBOX } from '../core/mails';
import { hashPassword, isPassword, randomToken } from '../core/secrets';
import { createAccount, freeLogin, type Account } from './store';

export interface DemoStart {
  lat: number;
  lon: number;
  country: string;
}

/** The demo account's password. It is kept in a file of its own, which only the server's user may read. */
function demoPassword(folder: string | undefined): string {
  const file = folder && join(folder, 'demo-password.txt');
  if (file && existsSync(file)) return readFileSync(file, 'utf8').trim();
  const password = randomToken().slice(0, 16);
  if (file) writeFileSync(file, `${password}\n`, { mode: 0o600 });
  return password;
}

const createDemo = (game: Game, password: string): Account =>
  createAccount(game, {
    name: freeLogin(game, (n) => (n === 1 ? 'Demo' : `Demo ${n}`)),
    email: freeLogin(game, (n) => `demo${n}${NO_MAILBOX}`),
    password,
    lang: '',
    terms: '',
    verified: true,
  });

/**
 * Makes the demo account, which plays from a fixed point, if it is missing. Whatever its last player changed, the
 * stored password opens it again.
 */
export async function ensureDemoAccount(game: Game, start: DemoStart): Promise<{ name: string; password: string }> {
  const password = demoPassword(game.settings.dataFolder);
  const found = game.db.get<Account>('SELECT * FROM accounts WHERE demo IS NOT NULL');
  const isCurrent = await isPassword(password, found?.password);
  const hash = isCurrent && found?.password ? found.password : await hashPassword(password);
  const account = found ?? createDemo(game, hash);
  game.db.run("UPDATE accounts SET demo = ?, password = ?, lang = '', verified = 1, disabled = 0 WHERE id = ?", [
    JSON.stringify(start),
    hash,
    account.id,
  ]);
  return { name: account.name, password };
}
