import { listen } from '../../foundation/events';
import { button, type Child, element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { active, cooldownLeft, rewardedLeft, text } from '../../game/missions/mission';
import { offers, type MissionOffer } from '../../game/missions/offers';
import { cfg } from '../../game/missions/settings';
import type { ActiveMission } from '../../game/missions/state';
import { onChange } from '../../game/missions/store';
import { madeFront } from '../../places/card/fronts/made';
import { leaveButton, poiCoverUrl } from '../../places/card/parts';
import type { CardContext, CardFront } from '../../places/card/screen';
import { poiDescription } from '../../places/card/story';
import { poiTravelCost } from '../../places/card/travel';
import { poiLabel } from '../../places/look';
import { tablaFajta } from '../../places/made/boards';
import { helyKozel } from '../../places/near';
import type { BoardPlace } from '../../places/types';
import { tablaKornyek } from './around';
import { missionDropAsk } from './drop';
import { resumeLabel } from './panel';
import { kuldSor } from './row';
import { canPlay, fixIndit } from './start';
import { takeOffer } from './take';
import './board.css';

/** No event tells that a cooldown or the day is over, so the board is painted anew now and then. */
export const REPAINT_MS = 30_000;

function takenQuest(mission: ActiveMission, card: CardContext): HTMLElement {
  const resume = resumeLabel(mission);
  return element(
    'section',
    { id: 'board-quest', attributes: { tabindex: -1 } },
    element('h3', {}, t('mission.active')),
    kuldSor(
      mission,
      element('small', {}, t('mission.untilMidnight')),
      element(
        'div',
        { class: 'buttons' },
        resume && button(resume, () => fixIndit(card), { id: 'mission-resume', class: 'main-button' }),
        button(t('mission.drop'), missionDropAsk, { id: 'mission-drop' }),
      ),
    ),
  );
}

/** The one thing that the player must know before taking another mission. */
function hint(board: BoardPlace, hasOffers: boolean): string {
  const n = cooldownLeft();
  if (active()) return t('mission.busy');
  if (n > 0) return t('mission.cooldown', { n });
  if (hasOffers && !helyKozel(board)) return t('mission.farElixir', { cost: poiTravelCost(board) });
  return rewardedLeft() === 0 ? t('mission.capped', { n: cfg().dailyRewarded }) : '';
}

function paper(board: BoardPlace, offer: MissionOffer, card: CardContext): HTMLElement {
  const isBarred = active() !== null || cooldownLeft() > 0;
  const take = button(t('mission.take'), () => takeOffer(board, offer, card), {
    class: 'board-take',
    attributes: { disabled: isBarred, 'aria-label': `${t('mission.take')}: ${text(offer)}` },
  });
  return kuldSor(offer, take);
}

function boardBody(board: BoardPlace, card: CardContext): Child[] {
  const mission = active();
  const todays = offers(board, tablaKornyek(board)).filter(({ kind }) => canPlay(kind));
  const told = hint(board, todays.length > 0);
  return [
    element(
      'div',
      { id: 'board' },
      mission && takenQuest(mission, card),
      element('h3', {}, t('mission.offers')),
      todays.length > 0
        ? element('div', { id: 'board-offers' }, ...todays.map((offer) => paper(board, offer, card)))
        : element('p', { id: 'board-empty' }, t('mission.noOffers')),
    ),
    told !== '' && element('p', { id: 'board-hint', attributes: { role: 'status' } }, told),
    !helyKozel(board) && leaveButton(card.close),
  ];
}

/** The first screen of a notice board: the taken mission, and what else there is to do today. */
export function boardFront(board: BoardPlace): CardFront {
  const story = poiDescription('board');
  const front = madeFront(board, {
    cover: poiCoverUrl('board'),
    name: poiLabel(tablaFajta(board.cat)),
    story: () => story,
    offer: boardBody,
  });
  return {
    ...front,
    render(host, card) {
      front.render(host, card);
      const { signal } = card.run;
      signal.addEventListener('abort', onChange(card.renew));
      for (const news of ['kestrine:synced', 'kestrine:auth'] as const) listen(news, card.renew, signal);
      card.run.every(REPAINT_MS, card.renew);
    },
  };
}
