import { isLoggedIn } from '../../foundation/client/auth';
import { listen } from '../../foundation/events';
import { element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { keepFromMap } from '../../windows/window';
import { wireCoins } from './coins';
import { wireElixir } from './elixir';
import { paintMarkerRing, wireHealthBar } from './health';
import { wireLevel } from './level';
import { followRewards, jutalomForras } from './rewards';
import './hud.css';

/** Milliseconds: experience flies after the coins. */
const XP_KESES = 520;
/** Pixels between the amounts where both start. */
const BELOW_COINS = 26;

/** Lets experience fly to the menu, where rank and level stand. */
function wireXpFx(): void {
  const menu = document.getElementById('menu-button');
  if (!menu) return;
  followRewards({
    kind: 'xp',
    gather: XP_KESES,
    counter: menu,
    goal: menu,
    text: (n) => t('quest.xp', { n }),
    from() {
      const { x, y } = jutalomForras();
      return { x, y: y + BELOW_COINS };
    },
  });
}

/** Shows what the player always sees. It belongs to the account: signed out, the map shows nothing of it. */
export function wireHud(): void {
  const corner = element('div', { id: 'hud-values' });
  keepFromMap(corner);
  document.body.append(corner);
  const plate = wireHealthBar();
  wireCoins(corner);
  wireElixir(corner);
  wireXpFx();
  wireLevel();

  function applyAuthGate(): void {
    corner.hidden = plate.hidden = !isLoggedIn();
    paintMarkerRing();
  }
  listen('kestrine:auth', applyAuthGate);
  applyAuthGate();
}
