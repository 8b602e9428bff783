import { CONFIG } from '../../foundation/config/config';
import { button, element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { elixirNextRank, player } from '../../game/player/player';
import { percent, shareOf, standingOf } from '../../game/player/share';
import { doors } from '../../windows/doors';
import { picture } from '../../windows/pictures';
import { createWindow } from '../../windows/window';
import { describe, explain } from './counter';

const explanation = createWindow('elixir-popup');
const have = element('strong', { id: 'elixir-have' });

/** How the flask is filled again, and when it grows. */
function refill(): string {
  const next = elixirNextRank(player.level);
  const grows = next && t('elixir.nextRank', { max: next.max, rank: t(next.key) });
  return [t('elixir.refill', { max: player.elixirMax }), grows].filter(Boolean).join(' ');
}

function explainElixir(): void {
  const { market } = doors;
  explain(explanation, {
    icon: 'elixir',
    title: t('elixir.title'),
    lines: [
      have,
      t('elixir.what'),
      t('elixir.cost', { perKm: CONFIG.elixir.perKm }),
      refill(),
      market && t('elixir.market', { price: market.elixirPrice }),
    ],
    close: t('elixir.close'),
  });
}

/** Adds the flask, which is as full as the player's supply. */
export function wireElixir(corner: Element): void {
  if (!CONFIG.elixir.show) return;
  const level = element('span', { class: 'level' });
  const num = element('span', { id: 'elixir-num' });
  const flask = element(
    'span',
    { class: 'flask' },
    element('span', { class: 'glass' }, level),
    picture('ui/flask.webp'),
  );
  const counter = button([flask, num], explainElixir, { id: 'elixir' });
  corner.append(counter);
  player.onElixirChange((n, max) => {
    const share = shareOf(n, max);
    level.style.height = percent(share);
    counter.dataset.standing = standingOf(share, CONFIG.elixir);
    num.textContent = String(n);
    describe(counter, t('ui.elixirValue', { n, max }));
    have.textContent = t('elixir.have', { n, max });
  });
}
