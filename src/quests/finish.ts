import type { TrialWin } from '../game/chronicle/claim';
import { t } from '../foundation/text/strings';
import { player } from '../game/player/player';
import type { CardContext } from '../places/card/screen';
import type { MapPlace } from '../places/types';
import { sfx } from '../stages/sound/audio';
import { resultLines, resultView } from './result';
import { claimNotice, gainLines, questWon } from './win';

export interface TrialGain {
  what: TrialWin;
  xp: number;
  coins: number;
  /** The trial's own line about the win. */
  head: string;
  /** Shown under `head`, above the lines of `more`. */
  picture?: HTMLElement | undefined;
  more?: string[];
}

/**
 * Pays and books a win at once. The returned function tells the player of the win, in the card or, when the place was
 * won, in a window of its own. A trial with a finale calls that function when the finale is over.
 */
export function winTrial(host: HTMLElement, card: CardContext, place: MapPlace, gain: TrialGain): () => void {
  const { what, xp, coins, head, picture, more = [] } = gain;
  if (coins > 0) player.addCoins(coins);
  const won = questWon(place, what, xp);
  const reward = coins > 0 ? [t('quest.reward', { n: coins })] : [];
  return () => {
    // A place that was won is announced even if the player has left the card.
    if (!won.claimed && card.run.over) return;
    sfx('win');
    if (won.claimed) {
      claimNotice(head, [...more, ...reward], won);
      return;
    }
    host.append(resultView(card, '★', head, picture, resultLines([...more, ...gainLines(won), ...reward])));
  };
}
