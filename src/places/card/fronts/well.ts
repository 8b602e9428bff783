import { button, type Child } from '../../../foundation/page/element';
import { t } from '../../../foundation/text/strings';
import { player } from '../../../game/player/player';
import { flash } from '../../../windows/status';
import { placesChanged } from '../../list/list';
import { jegyez, merites, merult } from '../../made/kut';
import { helyKozel } from '../../near';
import type { WellPlace } from '../../types';
import { tellGift } from '../gift';
import { poiCoverUrl, rewardBar } from '../parts';
import type { CardContext, CardFront } from '../screen';
import { poiDescription } from '../story';
import { madeFront } from './made';

/** The litres that a draw gives now: never more than the flask has room for. */
const litres = (): number => Math.min(merites(player.elixirMax), Math.max(0, player.elixirMax - player.elixir));

function kutMerit(well: WellPlace, card: CardContext): void {
  const n = litres();
  if (!helyKozel(well)) flash(t('well.far'));
  else if (!merult(well.key) && n > 0) {
    jegyez(well.key);
    player.setElixir(player.elixir + n);
    placesChanged();
    tellGift({ icon: 'elixir', title: t('well.title'), line: t('well.got', { n }) });
  }
  card.renew();
}

function gift(well: WellPlace, card: CardContext): Child {
  if (merult(well.key)) return t('well.done');
  if (!helyKozel(well)) return t('well.far');
  const n = litres();
  if (n === 0) return t('well.full');
  return button(t('well.draw', { n }), () => kutMerit(well, card), {
    id: 'kut-merit',
    class: 'poi-reward-btn kut-gomb',
  });
}

export function wellFront(well: WellPlace): CardFront {
  const story = poiDescription('well');
  return madeFront(well, {
    cover: poiCoverUrl('well'),
    name: well.name,
    story: () => story,
    offer: (now, card) => [rewardBar('elixir', 'kut-sav', gift(now, card))],
  });
}
