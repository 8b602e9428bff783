import { isLoggedIn } from '../../foundation/client/auth';
import { rezeg } from '../../foundation/device/haptics';
import { listen } from '../../foundation/events';
import { t } from '../../foundation/text/strings';
import { add as addMessage } from '../../game/inbox/messages';
import { fail, jel, rewardText, text, type MissionCompletion } from '../../game/missions/mission';
import { cfg, enabled } from '../../game/missions/settings';
import type { MissionEvent, MissionFailure, SignalDetail } from '../../game/missions/signals';
import { push } from '../../sync/sync';
import { queueWindow } from '../../windows/line';
import { showNotice } from '../../windows/notice/notice';
import { flash } from '../../windows/status';
import { missionArt } from './drop';

/** Completed missions that the player hasn't been told of, the oldest first. */
const kuldKesz: MissionCompletion[] = [];

const isFailure = (event: MissionEvent | MissionFailure): event is MissionFailure => event.endsWith('Fail');

/** Counts something that happened in the game towards the taken mission. */
function missionJel(event: MissionEvent | MissionFailure, detail: SignalDetail): void {
  if (!isLoggedIn() || !enabled()) return;
  if (isFailure(event)) {
    // The player knows already, from the result of the game.
    if (fail()) void push();
    return;
  }
  const completion = jel(event, detail);
  if (!completion) return;
  flash(t('mission.doneFlash'));
  rezeg('jutalom');
  addMessage('msg.mission', { text: text(completion.mission), n: completion.coins }, { kind: 'good' });
  kuldKesz.push(completion);
  void push();
}

function showCompletion(): void {
  const completion = kuldKesz.shift();
  if (!completion) return;
  const { mission, capped } = completion;
  showNotice({
    art: missionArt(),
    parazs: 'kek',
    title: t('mission.doneTitle'),
    lines: [text(mission), rewardText(mission, capped), capped ? t('mission.capped', { n: cfg().dailyRewarded }) : ''],
  });
}

/** Follows what happens in the game, and tells of a completed mission when the player has a moment. */
export function followSignals(): void {
  listen('kestrine:misszio', ({ esemeny, ...detail }) => missionJel(esemeny, detail));
  listen('kestrine:won', ({ place, ...won }) => missionJel('won', { ...won, placeType: place?.type }));
  queueWindow('mission', {
    waits: () => kuldKesz.length > 0,
    open: showCompletion,
    forget: () => void kuldKesz.splice(0),
  });
}
