/*
 * Offers healing on the card of a place, through a button that opens the healing screen. Call
 * `wireHealing` once, since each call adds another entry to `placeButtons`.
 */
import { CONFIG } from '../../foundation/config/config';
import { button } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { player } from '../../game/player/player';
import { helyKozel } from '../../places/near';
import type { MapPlace } from '../../places/types';
import { placeButtons } from '../../quests/catalogue';
import { healScreen } from './screen';

/** Whether the player is hurt and stands at a place that heals. */
export function canHeal(place: MapPlace): boolean {
  const { enabled, types, requireNear } = CONFIG.progress.heal;
  // Nearness is checked only if the settings require it, and full health rules healing out.
  return enabled && types.includes(place.type) && (!requireNear || helyKozel(place)) && player.hp < player.max;
}

export const wireHealing = (): void =>
  void placeButtons.push((place, card) =>
    canHeal(place) ? button(t('heal.button'), () => card.push(healScreen()), { id: 'poi-heal' }) : undefined,
  );
