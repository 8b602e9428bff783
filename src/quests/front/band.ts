import { CONFIG } from '../../foundation/config/config';
import { element, fill } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { siegeState } from '../../game/chronicle/claim';
import { poiKey } from '../../game/chronicle/key';
import { ownerOf } from '../../game/chronicle/owner';
import { shortDate } from '../../game/chronicle/queries';
import { costText } from '../../game/chronicle/siege';
import { guardsAt } from '../../game/guards/guards';
import type { MapPlace } from '../../places/types';
import { artIcon } from '../../windows/pictures';
import { flagOf, holderOf } from '../holder';

/** Writes who holds the place, and which trials the player must still win to take it. */
export function paintPoiClaim(band: HTMLElement, place: MapPlace): void {
  band.hidden = !CONFIG.chronicle.enabled;
  if (band.hidden) return;
  const owner = ownerOf(place);
  const { mine, have, leftBy } = siegeState(place);
  const holder = holderOf(place);
  const what = costText(leftBy);
  band.className = holder;
  fill(
    band,
    flagOf(place),
    element('span', { class: 'claim-who' }, t(`claim.${holder}`, { name: owner?.name })),
    mine && owner !== null && element('span', {}, t('chronicle.ownedSince', { date: shortDate(owner.since) })),
    !mine && what !== '' && element('span', {}, t(have > 0 ? 'claim.priceLeft' : 'claim.price', { what })),
  );
}

/** Shows how many mercenaries guard the place, to its owner and to whoever besieges it. */
export function paintGuardBadge(badge: HTMLElement, place: MapPlace): void {
  const n = guardsAt(poiKey(place))?.n ?? 0;
  badge.hidden = n === 0;
  badge.title = t('guard.badge', { n });
  fill(badge, artIcon('mercenary'), String(n));
}
