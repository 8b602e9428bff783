import { CONFIG } from '../../foundation/config/config';
import type { PlaceType, PlaceTypeRow } from '../../foundation/config/config.placetypes';
import { button, element } from '../../foundation/page/element';
import { LOCALE, t } from '../../foundation/text/strings';
import { type ChronicleSummary, summary } from '../../game/chronicle/queries';
import { poiLabel } from '../../places/look';
import { section, showPage, typePicture } from '../page';
import { showMyPlaces } from './holdings';
import './chronicle.css';

const HOLDINGS = 'chronicle-holdings';

interface Kind {
  type: PlaceType;
  label: string;
  wins: number;
  held: number;
}

function kinds({ byType, ownedByType }: ChronicleSummary): Kind[] {
  return Object.entries<PlaceTypeRow>(CONFIG.poi.types)
    .filter(([, { on, virtual }]) => on && !virtual)
    .map(([name]) => name as PlaceType)
    .map((type) => ({ type, label: poiLabel(type), wins: byType[type] ?? 0, held: ownedByType[type] ?? 0 }))
    .toSorted((a, b) => b.held - a.held || b.wins - a.wins || a.label.localeCompare(b.label, LOCALE));
}

const kindRow = ({ type, label, wins, held }: Kind): HTMLElement =>
  element(
    'li',
    { class: wins > 0 ? 'done' : 'open' },
    typePicture(type),
    element(
      'div',
      {},
      element('strong', {}, label),
      element(
        'p',
        {},
        wins > 0 ? t('chronicle.typeDone', { n: wins }) : t('chronicle.typeNone'),
        held > 0 && element('b', {}, t('chronicle.typeOwned', { n: held })),
      ),
    ),
  );

function backFromHoldings(): void {
  showChronicle();
  document.getElementById(HOLDINGS)?.focus();
}

/** What the player has won, by kind of place. */
export function showChronicle(): void {
  const won = summary();
  const { places, owned, types } = won;
  const holdings = button(
    [typePicture('castle'), t('chronicle.ownedList', { n: owned })],
    () => showMyPlaces(backFromHoldings),
    { id: HOLDINGS, class: 'sheet-choice' },
  );
  showPage(
    t('chronicle.mine'),
    element(
      'div',
      { class: 'book' },
      element('p', { class: 'chronicle-stats' }, t('chronicle.stats', { places, owned, types })),
      places === 0 && element('p', {}, t('chronicle.noPlaces')),
      owned > 0 && holdings,
      section('chronicle.types', element('ul', { class: 'register' }, ...kinds(won).map(kindRow))),
    ),
  );
}
