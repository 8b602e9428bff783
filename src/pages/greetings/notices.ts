import { online } from '../../foundation/client/auth';
import { acknowledge, enabled, pendingNotice } from '../../foundation/client/gamestate';
import { t } from '../../foundation/text/strings';
import { isSyncMissing } from '../../sync/sync';
import { queueWindow } from '../../windows/line';
import { reloadAction, showNotice, techNotice } from '../../windows/notice/notice';
import { artIcon } from '../../windows/pictures';
import { markSafety, safetySeen } from '../tutorial/marks';

/** Shows the administrators' message, again and again until its button is pressed: another notice may replace it. */
function showSystemMessage(): void {
  const message = pendingNotice();
  if (!message) return;
  showNotice({
    art: artIcon('system_message'),
    parazs: 'kek',
    keepPoi: true,
    title: message.title || t('sysmsg.title'),
    lines: message.body.split(/[\r\n]+/).map((line) => line.trim()),
    onlyOk: true,
    onOk: () => acknowledge(message.id),
  });
}

const showSafetyNotice = () =>
  showNotice({
    icon: 'warning',
    parazs: 'kek',
    keepPoi: true,
    title: t('safety.title'),
    lines: [t('safety.text1'), t('safety.text2')],
    okLabel: t('safety.ok'),
    onlyOk: true,
    onOk: markSafety,
  });

/** Registers the administrators' messages, and two notices shown once: on safety, and on a game that isn't saved. */
export function wireNotices(): void {
  queueWindow('system', { waits: () => enabled() && pendingNotice() !== null, open: showSystemMessage });

  queueWindowOnce('safety', () => !safetySeen(), showSafetyNotice);
  queueWindowOnce(
    'unsaved',
    () => isSyncMissing() && online(),
    () => techNotice(t('sync.missingTitle'), [t('sync.missing')], reloadAction()),
  );
}

function queueWindowOnce(name: Parameters<typeof queueWindow>[0], waits: () => boolean, open: () => void): void {
  let told = false;
  queueWindow(name, {
    waits: () => !told && waits(),
    open: () => {
      told = true;
      open();
    },
  });
}
