import { button, type Child } from '../../../foundation/page/element';
import { t } from '../../../foundation/text/strings';
import { add as addMessage } from '../../../game/inbox/messages';
import { player } from '../../../game/player/player';
import { flash } from '../../../windows/status';
import { atvettem, coverUrl, jegyezd } from '../../made/custompoi';
import { helyKozel } from '../../near';
import type { SharedPlace } from '../../types';
import { tellGift } from '../gift';
import { rewardBar } from '../parts';
import type { CardContext, CardFront } from '../screen';
import { madeFront } from './made';

/** The end of the text keys for a reward that is given once. */
const ending = ({ once }: SharedPlace) => (once ? 'Once' : '');

function claimCustomReward(place: SharedPlace, card: CardContext): void {
  const { reward: n, name: hely } = place;
  if (atvettem(place)) flash(t(`custom.claimed${ending(place)}`));
  else if (!helyKozel(place)) flash(t('forage.far'));
  else {
    jegyezd(place);
    player.addCoins(n);
    addMessage('msg.customVisit', { hely, n }, { kind: 'good' });
    const title = t(`custom.rewardTitle${ending(place)}`);
    tellGift({ icon: 'coin', title, line: t('custom.rewardGot', { n }) });
  }
  card.renew();
}

function reward(place: SharedPlace, card: CardContext): Child {
  const { reward: n } = place;
  if (atvettem(place)) return t(`custom.claimed${ending(place)}`);
  if (!helyKozel(place)) return t(`custom.far${ending(place)}`, { n });
  return button(t(`custom.claim${ending(place)}`, { n }), () => claimCustomReward(place, card), {
    class: 'poi-reward-btn',
  });
}

/** The front for a notice of the game server, with the notice's own texts. */
export const sharedFront = (place: SharedPlace): CardFront =>
  madeFront(place, {
    cover: coverUrl(place),
    story: (now) => (now.reward > 0 && atvettem(now) && now.rewardText) || now.desc,
    offer: (now, card) => [now.reward > 0 && rewardBar('coin', 'custom-reward', reward(now, card))],
  });
