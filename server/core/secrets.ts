import { createHash, randomBytes, scrypt, timingSafeEqual, type ScryptOptions } from 'node:crypto';
import { promisify } from 'node:util';
import { networkOf } from './network';

const derive = promisify<string, Buffer, number, ScryptOptions, Buffer>(scrypt);
const COST: ScryptOptions = { N: 2 ** 15, r: 8, p: 1, maxmem: 2 ** 26 };

/** A word that nobody can guess, fit for an address. */
export const randomToken = () => randomBytes(32).toString('base64url');

/** What is stored of a token: enough to know it again, useless to whoever reads the file. */
export const hashToken = (token: string) => createHash('sha256').update(token).digest('base64url');

/** The last hash that each network waits for. */
const turns = new Map<string, Promise<Buffer>>();

/** Hashing is slow on purpose. Each network's hashes wait for each other: a flood of them holds up nobody else. */
async function hashInTurn(password: string, salt: Buffer, sender: string): Promise<Buffer> {
  const network = networkOf(sender);
  const run = () => derive(password, salt, 32, COST);
  const turn = turns.get(network)?.then(run, run) ?? run();
  turns.set(network, turn);
  try {
    return await turn;
  } finally {
    if (turns.get(network) === turn) turns.delete(network);
  }
}

/** The salt and the hash, as they are stored. `sender` is the network address of whoever asks. */
export async function hashPassword(password: string, sender = ''): Promise<string> {
  const salt = randomBytes(16);
  const hash = await hashInTurn(password, salt, sender);
  return `${salt.toString('base64url')}.${hash.toString('base64url')}`;
}

/** Without a stored password it takes just as long to say no. */
export async function isPassword(password: string, stored: string | null | undefined, sender = ''): Promise<boolean> {
  const [salt = '', hash = ''] = (stored ?? '.').split('.');
  const expected = Buffer.from(hash, 'base64url');
  const actual = await hashInTurn(password, Buffer.from(salt, 'base64url'), sender);
  return expected.length === actual.length && timingSafeEqual(expected, actual);
}
