import { CONFIG } from '../../foundation/config/config';
import { button, element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { player } from '../../game/player/player';
import { artIcon } from '../../windows/pictures';
import { createWindow } from '../../windows/window';
import { describe, explain } from './counter';
import { followRewards, GLOW_MS, jutalomForras } from './rewards';

/** Milliseconds before the coins fly, so that the notice from which they start is open by then. */
const JUTALOM_KESES = 220;

const explanation = createWindow('coins-popup');
const have = element('strong', { id: 'coins-have' });

const explainCoins = (): void =>
  explain(explanation, {
    icon: 'coin',
    title: t('coins.title'),
    lines: [have, t('coins.earn')],
    close: t('coins.close'),
  });

/** Adds the counter of the player's coins. It counts up as they land. */
export function wireCoins(corner: Element): void {
  if (!CONFIG.coins.show) return;
  const coin = artIcon('coin');
  const num = element('span', { id: 'coins-num' });
  const counter = button([coin, num], explainCoins, { id: 'coins' });
  corner.append(counter);

  let flying = 0;
  let shown = Infinity;
  function paint(): void {
    const n = Math.max(0, player.coins - flying);
    num.textContent = String(n);
    if (n > shown) counter.animate({ filter: ['brightness(1.35) drop-shadow(0 0 8px #ffd76a)', 'none'] }, GLOW_MS);
    shown = n;
  }
  player.onCoinsChange((n) => {
    describe(counter, t('ui.coinsValue', { n }));
    have.textContent = t('coins.have', { n });
    paint();
  });
  followRewards({
    kind: 'coins',
    gatherMs: JUTALOM_KESES,
    counter,
    goal: coin,
    text: (n) => `+${n}`,
    from: jutalomForras,
    // Called before the balance changes; that change then paints the counter.
    earned: (n) => void (flying += n),
    landed(n) {
      flying -= n;
      paint();
    },
  });
}
