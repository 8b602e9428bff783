import { CONFIG } from '../../foundation/config/config';
import { poiDisplayName } from '../../foundation/config/helpers';
import { element, fill } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { isMine, ownerOf } from '../../game/chronicle/owner';
import { doors } from '../../windows/doors';
import { artIcon } from '../../windows/pictures';
import { createWindow } from '../../windows/window';
import { sajatHely } from '../list/list';
import { poiHeading, poiPinIcon } from '../look';
import { metersAway } from '../near';
import { placeId, type PlaceItem } from '../types';
import { poiDistanceText } from './distance';
import './card.css';

const FLAGS = { free: 'zaszlo-szurke', mine: 'zaszlo-zold', theirs: 'zaszlo-voros' } as const;

const card = createWindow('poi-popup');
const claim = element('p', { id: 'poi-claim' });
const distance = element('p', { id: 'poi-distance' });

/** The place that the card shows, or showed last. */
let poiOpen: PlaceItem | undefined;
let metersShown = Number.NaN;

/** Shows the place in its window. */
export function showPoiPopup(place: PlaceItem): void {
  poiOpen = place;
  paintPoiClaim(place);
  paintDistance(place);
  const [id, text] = place.type === 'custom' ? ['poi-text', place.desc] : ['poi-name', poiDisplayName(place)];
  card.open({
    art: element('img', { attributes: { src: poiPinIcon(place), alt: '' } }),
    title: poiHeading(place),
    content: [text !== '' && element('p', { id }, text), element('div', { id: 'poi-facts' }, claim, distance)],
  });
}

export const closePoiPopup = (): void => card.close();

// Nothing is played in it yet that would lock it.
doors.placeCard = { close: closePoiPopup, locked: () => false };

/** Takes the open card's place from a new list. One that isn't there stays open: its tile may be on its way again. */
export function renewPoiPopup(places: readonly PlaceItem[]): void {
  if (!card.isOpen || !poiOpen) return;
  const id = placeId(poiOpen);
  const renewed = places.find((place) => placeId(place) === id);
  if (!renewed) return;
  poiOpen = renewed;
  paintPoiClaim(renewed);
}

/** Closes the card of a place of the map: without the game server nobody can say whose it is. A trial ends first. */
export function closeMapPlace(): void {
  if (poiOpen && !sajatHely(poiOpen) && !doors.placeCard?.locked()) closePoiPopup();
}

/** The step of each frame: the player may walk under the open card. */
export function updatePoiPopup(): void {
  if (card.isOpen && poiOpen) paintDistance(poiOpen);
}

function paintDistance(place: PlaceItem): void {
  const meters = metersAway(place);
  if (meters === metersShown) return;
  metersShown = meters;
  distance.textContent = poiDistanceText(place);
}

/** Says whose land the place is, where land can be owned. */
function paintPoiClaim(place: PlaceItem): void {
  claim.hidden = sajatHely(place) || !CONFIG.chronicle.enabled;
  if (claim.hidden) return;
  const owner = ownerOf(place);
  const held = isMine(place) ? 'mine' : 'theirs';
  const state = owner ? held : 'free';
  fill(claim, artIcon(`ui/${FLAGS[state]}`), t(`claim.${state}`, { name: owner?.name }));
}
