import { appInfo } from '../../platform/platform';
import { currentUser, isLoggedIn } from '../../foundation/client/auth';
import { CONFIG } from '../../foundation/config/config';
import { listen } from '../../foundation/events';
import { button, type Child, element } from '../../foundation/page/element';
import { t, type TextKey } from '../../foundation/text/strings';
import { unreadCount } from '../../game/inbox/messages';
import { player } from '../../game/player/player';
import { privacyUrl, termsUrl } from '../../windows/links';
import { artIcon, picture } from '../../windows/pictures';
import { createWindow } from '../../windows/window';
import { doLogout, showLogin, showRegister } from '../account/account';
import { showInventory } from '../bag/bag';
import { missionStatus } from '../boards/badge';
import { showMissionPanel } from '../boards/panel';
import { showChronicle } from '../chronicle/chronicle';
import { showMessages } from '../inbox/inbox';
import { showLeaderboard } from '../leaderboard/leaderboard';
import { showLevels } from '../levels/levels';
import { openMarket } from '../market/market';
import { avatarPicture, showProfile } from '../profile/profile';
import { openTutorial } from '../tutorial/tutorial';
import { showCredits } from './credits';
import { showSettings } from './settings';
import './menu.css';

const menu = createWindow('menu');

const MENU_IKON = { belep: 'riddle/small/kulcs.png', regisztral: 'ui/regisztracio.webp' };

const section = (kind: string, title: TextKey | undefined, ...entries: Child[]) =>
  element('section', { class: `menu-${kind}` }, title && element('h3', {}, t(title)), element('div', {}, ...entries));

/** An entry closes the menu first, so that only one window is open at a time. */
const entry = (name: string, icon: Node, label: TextKey, open: () => void, news?: Node) =>
  button(
    [icon, element('span', {}, t(label)), news],
    () => {
      menu.close();
      open();
    },
    { id: `menu-${name}`, class: 'menu-entry' },
  );

const outerEntry = (name: string, label: TextKey, address: string) =>
  element(
    'a',
    {
      id: `menu-${name}`,
      class: 'menu-entry outer',
      attributes: { href: address, target: '_blank', rel: 'noopener', draggable: 'false' },
      on: { click: () => menu.close() },
    },
    artIcon(name),
    element('span', {}, t(label)),
  );

function head(): HTMLElement {
  const user = currentUser();
  if (!user) return element('div', { class: 'menu-head' }, artIcon('menu'), element('p', {}, t('menu.guestHint')));
  return element(
    'div',
    { class: 'menu-head' },
    artIcon('menu'),
    element(
      'p',
      {},
      element('strong', {}, t('menu.loggedInAs', { name: user.name || player.name })),
      element('br'),
      `${t(player.rank as TextKey)} · ${t('rankup.level', { level: player.level })}`,
    ),
  );
}

function unreadBadge(): HTMLElement {
  const n = unreadCount();
  return element('b', { id: 'menu-msg-badge', attributes: { hidden: n === 0 } }, String(n));
}

/** Writes which version of the game runs. */
async function verzioSor(line: HTMLElement): Promise<void> {
  const { version, number } = CONFIG.build;
  const app = (await appInfo()) ?? { version: version || 'dev', build: number ? String(number) : '' };
  line.textContent = `Kestrine · ${t('menu.version')} ${app.version}${app.build && ` (${app.build})`}`;
}

/** The menu's content for a guest, or for the player who is signed in. */
function fillMenu(): HTMLElement {
  const signedIn = isLoggedIn();
  const version = element('p', { id: 'menu-version' });
  void verzioSor(version);
  return element(
    'div',
    { id: 'menu-body' },
    head(),
    signedIn &&
      section(
        'game',
        'menu.section.game',
        entry('missions', picture('poi/kuldetes.png'), 'menu.missions', showMissionPanel, missionStatus()),
        entry('messages', artIcon('envelope'), 'menu.messages', showMessages, unreadBadge()),
        entry('market', artIcon('market_icon'), 'menu.market', openMarket),
        entry('bag', artIcon('poi/treasure'), 'menu.bag', showInventory),
        entry('chronicle', artIcon('chronicles'), 'chronicle.mine', showChronicle),
        entry('levels', artIcon('levels'), 'levels.title', showLevels),
        entry('rank', artIcon('leaderboard'), 'menu.rank', () => void showLeaderboard()),
      ),
    section(
      'account',
      'menu.section.account',
      signedIn && entry('profile', avatarPicture(), 'menu.profile', showProfile),
      !signedIn && entry('login', picture(MENU_IKON.belep), 'menu.login', showLogin),
      !signedIn && entry('register', picture(MENU_IKON.regisztral), 'menu.register', showRegister),
      entry('settings', artIcon('settings'), 'menu.settings', showSettings),
    ),
    section(
      'help',
      'menu.section.help',
      entry('tutorial', artIcon('tutorial'), 'menu.tutorial', openTutorial),
      entry('credits', artIcon('credits'), 'menu.credits', showCredits),
      outerEntry('privacy', 'menu.privacy', privacyUrl()),
      outerEntry('terms', 'menu.terms', termsUrl()),
    ),
    signedIn &&
      section(
        'account',
        undefined,
        entry('logout', artIcon('logout'), 'menu.logout', () => void doLogout()),
      ),
    version,
  );
}

export function openMenu(): void {
  const opening = menu.open({ title: t('menu.title'), content: [fillMenu()] });
  for (const news of ['kestrine:auth', 'kestrine:messages'] as const)
    listen(news, () => opening.repaint({ content: [fillMenu()] }), opening.signal);
}
