import { button, element } from '../../foundation/page/element';
import { shieldFromDoubleTap } from '../../foundation/page/haste';
import { t } from '../../foundation/text/strings';
import { legfeljebb } from '../../foundation/wait';
import { wipeGame } from '../../sync/wipe';
import { showNotice } from '../../windows/notice/notice';
import { adoptAccountName } from '../account/account';

/** How long the player waits for the server to delete the game, too. It does so in any case, if need be later. */
const SERVER_MS = 3000;

/** The way to start over, with a question of the game's own: an installed app can suppress the browser's dialogs. */
export function wipeBlock(closePage: () => void): HTMLElement {
  const opener = button(t('profile.wipe'), () => ask(true), { id: 'profile-wipe' });
  const no = button(t('menu.deleteMapNo'), () => ask(false), { id: 'profile-wipe-no' });
  const yes = button(t('profile.wipeYes'), wipe, { id: 'profile-wipe-yes', class: 'danger' });
  const question = element(
    'div',
    { id: 'profile-wipe-ask', attributes: { hidden: true } },
    element('p', {}, element('strong', {}, t('profile.wipeAsk'))),
    element('p', {}, t('profile.wipeWhat')),
    element('div', { class: 'buttons' }, yes, no),
  );

  function ask(on: boolean): void {
    opener.hidden = on;
    question.hidden = !on;
    (on ? no : opener).focus();
    // The question may lie where the opener was: a double tap would delete the game.
    shieldFromDoubleTap(question);
  }

  async function wipe(): Promise<void> {
    yes.disabled = no.disabled = true;
    const everywhere = await legfeljebb(wipeGame(), SERVER_MS);
    // The account stays, and the player is known by its name.
    adoptAccountName();
    closePage();
    showNotice({
      icon: 'fail',
      kind: 'bad',
      title: t('profile.wipeDone'),
      lines: [t(everywhere ? 'profile.wipeRemote' : 'profile.wipeLocalOnly')],
    });
  }

  return element('div', { class: 'wipe' }, opener, question);
}
