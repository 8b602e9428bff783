import { announce } from '../../../foundation/events';
import { button } from '../../../foundation/page/element';
import { t } from '../../../foundation/text/strings';
import { add as addMessage } from '../../../game/inbox/messages';
import { player } from '../../../game/player/player';
import { sfx } from '../../../stages/sound/audio';
import { openingChest } from '../../../windows/notice/chest';
import { flash } from '../../../windows/status';
import { placesChanged } from '../../list/list';
import { open } from '../../made/treasure';
import { helyKozel } from '../../near';
import type { TreasurePlace } from '../../types';
import { tellGift } from '../gift';
import { poiCoverUrl, rewardBar } from '../parts';
import type { CardFront } from '../screen';
import { poiDescription } from '../story';
import { madeFront } from './made';

/** Opens the chest and closes the card, since an empty chest leaves the map. */
function openTreasure(chest: TreasurePlace): void {
  if (!helyKozel(chest)) {
    flash(t('forage.far'));
    return;
  }
  const n = open(chest);
  if (n === 0) {
    flash(t('treasure.gone'));
    return;
  }
  player.addCoins(n);
  addMessage('msg.treasure', { n }, { kind: 'good' });
  announce('kestrine:misszio', { esemeny: 'treasure' });
  placesChanged();
  sfx('kulcs');
  tellGift({ art: openingChest(), title: t('treasure.gotTitle'), line: t('treasure.got', { n }) }, false);
}

export function treasureFront(chest: TreasurePlace): CardFront {
  const story = poiDescription('treasure');
  return madeFront(chest, {
    cover: poiCoverUrl('treasure'),
    story: () => story,
    offer: (now) => [
      rewardBar(
        'coin',
        'treasure-reward',
        helyKozel(now)
          ? button(t('treasure.open'), () => openTreasure(now), { id: 'treasure-open', class: 'poi-reward-btn' })
          : t('treasure.far'),
      ),
    ],
  });
}
