import { t } from '../../foundation/text/strings';
import { active, drop, text } from '../../game/missions/mission';
import { cfg } from '../../game/missions/settings';
import { push } from '../../sync/sync';
import { showNotice } from '../../windows/notice/notice';
import { picture } from '../../windows/pictures';
import { flash } from '../../windows/status';

/** The picture of everything that has to do with missions. */
export const missionArt = (): HTMLImageElement => picture('poi/kuldetes.png');

function dropMission(): void {
  if (!drop()) return;
  flash(t('mission.dropped'));
  void push();
}

/** Asks whether the player really gives the mission up. */
export function missionDropAsk(): void {
  showNotice({
    icon: 'fail',
    kind: 'bad',
    title: t('mission.dropTitle'),
    lines: [text(active()), t('mission.dropAsk', { n: cfg().dropCooldownMin })],
    okLabel: t('mission.keep'),
    action: { label: t('mission.dropYes'), run: dropMission },
    keepPoi: true,
  });
}
