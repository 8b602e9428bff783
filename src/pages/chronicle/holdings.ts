import { listen } from '../../foundation/events';
import { element } from '../../foundation/page/element';
import { pager } from '../../foundation/page/paging';
import { t } from '../../foundation/text/strings';
import { myPlaces, shortDate, type OwnedPlace } from '../../game/chronicle/queries';
import { placeName } from '../../game/holdings/holdings';
import { keepingFocus } from '../../windows/window';
import { mapButton, showSubpage, typePicture } from '../page';
import './chronicle.css';

const PAGE = 50;

const holding = (place: OwnedPlace): HTMLElement =>
  element(
    'li',
    {},
    typePicture(place.type),
    element(
      'div',
      {},
      element('strong', {}, placeName(place)),
      element(
        'p',
        {},
        place.since > 0 && t('chronicle.ownedSince', { date: shortDate(place.since) }),
        mapButton(place),
      ),
    ),
  );

/** The places that the player holds, the latest first; `leave` leads back to the chronicle. */
export function showMyPlaces(leave: () => void): void {
  const list = element('div', { class: 'book' });
  const { renew } = pager(list, {
    rows: myPlaces(),
    page: PAGE,
    growsOnScroll: true,
    render: (places, box) => box.append(element('ul', { class: 'register' }, ...places.map(holding))),
  });
  const head = { title: t('chronicle.ownedTitle'), back: leave, backLabel: t('chronicle.backToTypes') };
  const { signal } = showSubpage(head, list);
  listen('kestrine:reconciled', () => keepingFocus(list, () => renew(myPlaces())), signal);
}
