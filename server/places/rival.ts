import type { PlaceReport } from '../../src/foundation/client/wire';
import { createAccount, findByMailbox, freeLogin } from '../accounts/store';
import type { Game } from '../core/game';
import { NO_MAILBOX } from '../core/mails';
import { claimPlace, findHolding } from './holdings';

const EMAIL = `rival${NO_MAILBOX}`;

/** Gives an invented player those of the places that nobody holds. */
export function addRival(game: Game, places: readonly PlaceReport[]): void {
  const rival =
    findByMailbox(game, EMAIL) ??
    createAccount(game, {
      name: freeLogin(game, (n) => (n === 1 ? 'Blackthorn' : `Blackthorn ${n}`)),
      email: EMAIL,
      lang: '',
      terms: '',
      verified: true,
    });
  for (const place of places) {
    if (findHolding(game, place.key)?.released !== 0) claimPlace(game, rival, place, game.now());
  }
}
