/*
 * Gives places of the kind 'forage' their card front, once `wireForaging` has registered it. The
 * front shows a hint when the player is too far away, or a button that opens the search screen
 * while there is something left to pick.
 */
import { button, element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { madeFront } from '../../places/card/fronts/made';
import { poiCoverUrl } from '../../places/card/parts';
import { registerFront, type CardContext, type CardFront } from '../../places/card/screen';
import { poiDescription } from '../../places/card/story';
import { isPicked, requireNear } from '../../places/made/forage';
import { helyKozel } from '../../places/near';
import type { ForagePlace } from '../../places/types';
import { picture } from '../../windows/pictures';
import { flash } from '../../windows/status';
import { forageScreen } from './search';

/**
 * When nearness isn't required, the distance isn't looked at.
 */
const withinReach = (point: ForagePlace): boolean => !requireNear() || helyKozel(point);

function startForage(point: ForagePlace, card: CardContext): void {
  // Checked again on the press, since the player may have walked off after the button was made.
  // Distance is reported first.
  if (!withinReach(point)) flash(t('forage.far'));
  else if (isPicked(point.key)) flash(t('forage.gone'));
  else card.push(forageScreen(point));
}

function forageFront(point: ForagePlace): CardFront {
  const story = poiDescription('forage');
  return madeFront(point, {
    cover: poiCoverUrl('forage'),
    story: () => story,
    // Unfit entries are `false`. A picked place within reach yields two of them, so it offers
    // nothing.
    offer: (now, card) => [
      !withinReach(now) &&
        element(
          'div',
          { class: 'poi-reward' },
          picture('poi/forage.png', { class: 'poi-reward-ico' }),
          t('forage.far'),
        ),
      withinReach(now) &&
        !isPicked(now.key) &&
        element(
          'div',
          { class: 'buttons' },
          button(t('forage.collect'), () => startForage(now, card), {
            id: 'forage-collect',
            class: 'main-button forage-collect',
          }),
        ),
    ],
  });
}

export const wireForaging = (): void => registerFront('forage', forageFront);
