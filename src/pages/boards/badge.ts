import { isLoggedIn } from '../../foundation/client/auth';
import { wantsLessMotion } from '../../foundation/device/effects';
import { listen } from '../../foundation/events';
import { button, element } from '../../foundation/page/element';
import { active, text } from '../../game/missions/mission';
import { enabled } from '../../game/missions/settings';
import type { ActiveMission } from '../../game/missions/state';
import { onChange } from '../../game/missions/store';
import { addBadge } from '../hud/badges';
import { missionArt } from './drop';
import { REPAINT_MS } from './front';
import { kuldAllas, showMissionPanel } from './panel';
import { progressOf } from './row';
import './badge.css';

const PULSE = { transform: ['scale(1)', 'scale(1.3)', 'scale(0.95)', 'scale(1)'] };
const PULSE_MS = 700;

/** The taken mission and its progress, for the menu's entry. */
export const missionStatus = (): HTMLElement => element('small', { id: 'menu-missions-status' }, kuldAllas());

/** Shows the taken mission's progress on the map. */
export function wireBadge(): void {
  const progress = element('span', { id: 'mission-progress' });
  const badge = button([missionArt(), progress], showMissionPanel, { id: 'mission-badge' });
  addBadge(badge);
  let before: ActiveMission | null = null;

  function paint(): void {
    const mission = isLoggedIn() && enabled() ? active() : null;
    badge.hidden = !mission;
    if (mission) {
      progress.textContent = progressOf(mission);
      badge.title = text(mission);
      badge.ariaLabel = kuldAllas();
      const isFurther = before?.id === mission.id && mission.have > before.have;
      if (isFurther && !wantsLessMotion()) badge.animate(PULSE, PULSE_MS);
    }
    before = mission;
    document.getElementById('menu-missions-status')?.replaceWith(missionStatus());
  }
  onChange(paint);
  for (const news of ['kestrine:synced', 'kestrine:auth'] as const) listen(news, paint);
  setInterval(paint, REPAINT_MS);
  paint();
}
