import { rezeg } from '../../foundation/device/haptics';
import { listen } from '../../foundation/events';
import { t, type TextKey } from '../../foundation/text/strings';
import { accept, text } from '../../game/missions/mission';
import type { MissionOffer } from '../../game/missions/offers';
import { player } from '../../game/player/player';
import { showPoiPopup } from '../../places/card/card';
import { poiDistanceText } from '../../places/card/distance';
import type { CardContext } from '../../places/card/screen';
import { poiTravelCost, tellNoElixir } from '../../places/card/travel';
import { helyKozel } from '../../places/near';
import type { BoardPlace } from '../../places/types';
import { push } from '../../sync/sync';
import { showNotice } from '../../windows/notice/notice';
import { flash, unflash } from '../../windows/status';
import { missionArt } from './drop';
import { fixIndit } from './start';

const REFUSALS = {
  busy: 'mission.busy',
  cooldown: 'mission.cooldownShort',
  dropped: 'mission.gone',
  off: 'mission.gone',
} as const satisfies Record<string, TextKey>;

/** The latest message about a mission that was taken. */
let news = '';

// Once the mission's game runs, the message is outdated, and would cover the game's bar.
listen('kestrine:battle', () => unflash(news));

/** Takes an offer, and tells how that went. */
function kuldFelvesz(board: BoardPlace, offer: MissionOffer): boolean {
  const taken = accept(offer, board);
  if (taken.ok) {
    rezeg('jutalom');
    flash((news = t('mission.taken', { text: text(offer) })));
    void push();
  } else flash(t(REFUSALS[taken.reason]));
  return taken.ok;
}

/** Takes an offer from afar. The way costs elixir, but only if the player really gets the mission. */
function kuldTavolrol(board: BoardPlace, offer: MissionOffer): void {
  const cost = poiTravelCost(board);
  const have = player.elixir;
  if (cost > have) {
    tellNoElixir(cost);
    return;
  }
  function take(): void {
    if (cost > player.elixir) {
      flash(t('poi.remoteNoElixir', { cost, have: player.elixir }));
      return;
    }
    const taken = kuldFelvesz(board, offer);
    if (taken) player.spendElixir(cost);
    const card = showPoiPopup(board);
    if (taken) fixIndit(card);
  }
  showNotice({
    art: missionArt(),
    title: t('mission.remoteTitle'),
    lines: [text(offer), t('mission.remoteAsk', { dist: poiDistanceText(board), cost, have })],
    okLabel: t('poi.remoteNo'),
    action: { label: t('mission.remoteYes', { cost }), run: take },
    keepPoi: true,
    parazs: 'kek',
  });
}

/** Takes an offer of the open board: at once where the player stands before it, else for elixir. */
export function takeOffer(board: BoardPlace, offer: MissionOffer, card: CardContext): void {
  if (!helyKozel(board)) kuldTavolrol(board, offer);
  else if (kuldFelvesz(board, offer)) {
    // The pressed button is gone, and the taken mission hangs at the top.
    document.getElementById('board-quest')?.focus();
    fixIndit(card);
  }
}
