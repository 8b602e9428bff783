import type { PlaceType } from '../../foundation/config/config.placetypes';
import { type Child, element } from '../../foundation/page/element';
import type { MissionKind } from '../../game/missions/kinds';
import { rewardedLeft, rewardText, text } from '../../game/missions/mission';
import type { MissionOffer } from '../../game/missions/offers';
import type { ActiveMission } from '../../game/missions/state';
import { poiIconUrl } from '../../places/look';

type Mission = MissionOffer | ActiveMission;

const KULD_KEP: Record<Exclude<MissionKind, 'type'>, string> = {
  win: 'ui/probatetel.webp',
  battle: 'riddle/small/kard.png',
  quizPerfect: 'riddle/small/konyv.png',
  riddle: 'riddle/small/kulcs.png',
  claim: 'riddle/small/korona.png',
  siege: 'riddle/small/balta.png',
  forage: 'ui/kutatas.webp',
  treasure: 'poi/treasure.webp',
  sell: 'market_icon.webp',
  guard: 'mercenary.webp',
  newType: 'map.webp',
  chase: 'riddle/small/ij.png',
  target: 'target.webp',
  dice: 'dice.webp',
  makao: 'makao.webp',
  tour: 'ui/tura.webp',
};

const kuldKepUrl = ({ kind, type }: Mission): string =>
  kind === 'type' ? poiIconUrl(type as PlaceType) : `icons/${KULD_KEP[kind]}`;

/** What a mission pays if it is completed now. */
export const rewardNow = (mission: Mission): string => rewardText(mission, rewardedLeft() === 0);

export const progressOf = ({ have, n }: ActiveMission): string => `${have}/${n}`;

/** A mission as it hangs on a board. */
export const kuldSor = (mission: Mission, ...more: Child[]): HTMLElement =>
  element(
    'article',
    { class: 'board-paper', attributes: { 'data-offer': mission.id } },
    element('img', { attributes: { src: kuldKepUrl(mission), alt: '' } }),
    element('p', {}, text(mission)),
    element(
      'p',
      { class: 'board-reward' },
      // Ordinary spaces let the text of a long gain wrap, since the paper may be narrower.
      ...rewardNow(mission)
        .replaceAll('\u00a0', ' ')
        .split(' · ')
        .map((gain) => element('span', {}, gain)),
      'have' in mission && element('strong', {}, progressOf(mission)),
    ),
    ...more,
  );
