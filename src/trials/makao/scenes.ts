import { rezeg } from '../../foundation/device/haptics';
import { t } from '../../foundation/text/strings';
import { sfx } from '../../stages/sound/audio';
import type { Table } from '../tavern/table';
import { type HandRow, type HandView, lapNev } from './hand';
import type { Card } from './kartya';
import type { CardStage } from './kartya3d';
import { felso, type MakaoRules, type MakaoState, type Side } from './makao';

/** A game on its table. A move changes the state first, and is shown afterwards. */
export interface MakaoGame {
  table: Table<CardStage>;
  st: MakaoState;
  rules: MakaoRules;
  random: () => number;
  hand: HandRow;
  /** Shows the state; the last `hidden` cards of the player's hand are still on their way. */
  paint: (view?: HandView & { hidden?: number }) => void;
  save: () => void;
}

/** Pauses in milliseconds: `SIT` for the camera's way to the player's seat, `BARE` where there is no stage. */
const SIT = 900;
const PAUSE = 700;
const DEAL_EACH = 240;
const LAST_DEALT = 520;
const FIRST_SEEN = 350;
const DRAW_EACH = 200;
const BARE = { shuffle: 900, flight: 200 };

function cardSound(): void {
  sfx('lap');
  rezeg('talalat');
}

async function shuffle({ table }: MakaoGame): Promise<void> {
  sfx('keveres');
  await table.waitOrSkip(table.stage?.kever() ?? BARE.shuffle);
  table.stage?.endShuffle();
}

/** Shows the player's cards when a stored game is resumed. */
export async function resumeGame({ table, paint }: MakaoGame): Promise<void> {
  paint();
  await table.wait(table.stage ? SIT : 0);
}

export async function dealCards(game: MakaoGame): Promise<void> {
  const { table, st, hand, paint } = game;
  const first = felso(st) as Card;
  let left = st.pakli.length + st.en.length + st.ellen.length + 1;
  await table.wait(table.stage ? PAUSE : 0);
  table.log(t('mk.shuffling'));
  await shuffle(game);

  table.log(t('mk.dealing'));
  for (const [i, mine] of st.en.entries()) {
    for (const side of ['en', 'ellen'] as const) {
      cardSound();
      left -= 1;
      table.stage?.huz(side, side === 'en' ? mine : (st.ellen[i] as Card), 0, left);
      if (side === 'en') hand.show(st.en.slice(0, i + 1));
      await table.wait(DEAL_EACH);
    }
  }
  await table.wait(LAST_DEALT - DEAL_EACH);
  sfx('lap');
  const flight = table.stage?.kezdo(first, left - 1) ?? BARE.flight;
  paint();
  table.log(t('mk.firstCard', { card: lapNev(first) }));
  await table.wait(flight + FIRST_SEEN);
}

/** Shows a card on its way to the pile. */
export async function showPlay({ table }: MakaoGame, side: Side, card: Card, i: number): Promise<void> {
  cardSound();
  await table.wait(table.stage?.dob(side, card, i) ?? BARE.flight);
}

/** Shows a side drawing cards, after the played cards have become a new deck if they were `reshuffled`. */
export async function showDraw(
  game: MakaoGame,
  side: Side,
  cards: readonly Card[],
  reshuffled: boolean,
): Promise<void> {
  const { table, st } = game;
  if (reshuffled) {
    table.log(t('mk.reshuffle'));
    await table.wait(table.stage?.visszaszed(st.pakli.length) ?? 0);
    await shuffle(game);
  }
  if (side === 'en') game.hand.load(cards);
  const { stage } = table;
  for (const [k, card] of cards.entries()) {
    cardSound();
    const flight = stage?.huz(side, card, 0, st.pakli.length) ?? DRAW_EACH;
    await table.wait(k < cards.length - 1 ? DRAW_EACH : flight);
  }
}
