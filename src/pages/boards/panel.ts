import { t, type TextKey } from '../../foundation/text/strings';
import { isFixed, type FixedKind } from '../../game/missions/kinds';
import { active, cooldownLeft, text } from '../../game/missions/mission';
import type { ActiveMission } from '../../game/missions/state';
import { legkozelebbiTabla, tablaElem } from '../../places/boards/nearest';
import { poiLabel } from '../../places/look';
import { tablaFajta } from '../../places/made/boards';
import { showOnMap } from '../../places/pins/spot';
import { showNotice, type NoticeAction } from '../../windows/notice/notice';
import { missionArt, missionDropAsk } from './drop';
import { progressOf, rewardNow } from './row';
import { canPlay, fixIndit, tablaMegnyit } from './start';

const RESUME = {
  chase: 'chase.resume',
  target: 'target.resume',
  dice: 'dice.resume',
  makao: 'mk.resume',
  tour: 'tour.boardGo',
} as const satisfies Record<FixedKind, TextKey>;

/** The label of the button that resumes a mission's game or tour; missions that only count something have none. */
export const resumeLabel = ({ kind }: ActiveMission): string | undefined =>
  isFixed(kind) && canPlay(kind) ? t(RESUME[kind]) : undefined;

function nextAction(mission: ActiveMission): NoticeAction {
  const label = resumeLabel(mission);
  if (label && mission.kind === 'tour') return { label, run: () => fixIndit() };
  const board = tablaElem(mission.board);
  if (!board) return { label: t('mission.drop'), run: missionDropAsk };
  const open = () => {
    const card = tablaMegnyit(board);
    if (label) fixIndit(card);
  };
  return { label: label ?? t('mission.viewBoard'), run: open };
}

function takenMission(mission: ActiveMission) {
  const { have, n, board } = mission;
  const at = tablaFajta(board.cat);
  return {
    title: t('mission.active'),
    lines: [
      text(mission),
      t('mission.progress', { have, n }),
      rewardNow(mission),
      t('mission.untilMidnight'),
      at === 'board' ? '' : t('mission.from', { name: poiLabel(at) }),
    ],
    action: nextAction(mission),
  };
}

function noMission() {
  const n = cooldownLeft();
  const nearest = legkozelebbiTabla();
  return {
    title: t('mission.title'),
    lines: [t('mission.none'), n > 0 ? t('mission.cooldown', { n }) : ''],
    action: nearest && { label: t('mission.showBoard'), run: () => showOnMap(nearest.lon, nearest.lat) },
  };
}

/**
 * Tells how far the taken mission has come, with a button for the next step. Without a mission, the button shows the
 * nearest notice board.
 */
export function showMissionPanel(): void {
  const mission = active();
  showNotice({ art: missionArt(), parazs: 'kek', keepPoi: true, ...(mission ? takenMission(mission) : noMission()) });
}

/** The taken mission in one line. */
export function kuldAllas(): string {
  const mission = active();
  return mission ? `${text(mission)} · ${progressOf(mission)}` : t('mission.noneShort');
}
