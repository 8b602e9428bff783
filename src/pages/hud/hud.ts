import { enabled } from '../../foundation/client/api';
import { isLoggedIn } from '../../foundation/client/auth';
import { listen } from '../../foundation/events';
import { button, element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { keepGesturesFromMap } from '../../windows/window';
import { requireLogin } from '../account/account';
import { wireCoins } from './coins';
import { wireElixir } from './elixir';
import { paintMarkerRing, wireHealthBar } from './health';
import { wireLevel } from './level';
import { BELOW_COINS, followRewards, jutalomForras } from './rewards';
import './hud.css';

/** Milliseconds before the experience flies, which is after the coins. */
const XP_KESES = 520;
/** Pixels between the counters and what stands above them. */
const GAP = 10;

/** Lets experience fly to the menu, where rank and level stand. */
function wireXpFx(): void {
  const menu = document.getElementById('menu-button');
  if (!menu) return;
  followRewards({
    kind: 'xp',
    gatherMs: XP_KESES,
    counter: menu,
    goal: menu,
    text: (n) => t('quest.xp', { n }),
    from() {
      const { x, y } = jutalomForras();
      return { x, y: y + BELOW_COINS };
    },
  });
}

/** Tells the style sheets how high the counters or the call to sign in are, so that what stands above stays clear. */
function makeRoom(...parts: HTMLElement[]): void {
  const sizes = new ResizeObserver(() => {
    const height = Math.max(...parts.map(({ offsetHeight }) => offsetHeight));
    document.documentElement.style.setProperty('--values-room', `${height > 0 ? height + GAP : 0}px`);
  });
  for (const part of parts) sizes.observe(part);
}

/** Adds the counters and the marker's name plate. They belong to the account: a guest is asked to sign in instead. */
export function wireHud(): void {
  const corner = element('div', { id: 'hud-values' });
  const guest = button(t('hud.guest'), requireLogin, { id: 'hud-guest' });
  for (const part of [corner, guest]) keepGesturesFromMap(part);
  document.body.append(corner, guest);
  makeRoom(corner, guest);
  const plate = wireHealthBar();
  wireCoins(corner);
  wireElixir(corner);
  wireXpFx();
  wireLevel();

  function applyAuthGate(): void {
    corner.hidden = plate.hidden = !isLoggedIn();
    guest.hidden = isLoggedIn() || !enabled();
    paintMarkerRing();
  }
  listen('kestrine:auth', applyAuthGate);
  applyAuthGate();
}
