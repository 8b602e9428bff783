import { countryName } from '../../../foundation/config/helpers';
import { button, element, fill } from '../../../foundation/page/element';
import { inheritFocus } from '../../../foundation/page/focus';
import { shieldFromDoubleTap } from '../../../foundation/page/haste';
import { clearStored } from '../../../foundation/stored';
import { t } from '../../../foundation/text/strings';
import { isInUse } from '../../../map/worker/filestore';
import { mapClient, maps, type OpenMap } from '../../../maps/openmaps';
import { mb } from '../../../maps/sizes';
import { section } from '../../page';
import { hint } from './buttons';

type Ask = (map: OpenMap, opener: HTMLElement) => void;

const nameOf = ({ country, code }: OpenMap) => countryName(country ?? code);

function mapRow(map: OpenMap, ask: Ask): HTMLElement {
  const remove = button(t('menu.mapDelete'), () => ask(map, remove), {
    class: 'danger',
    attributes: { 'data-code': map.code, 'aria-label': `${t('menu.mapDelete')}: ${nameOf(map)}` },
  });
  return element(
    'li',
    {},
    element('span', {}, nameOf(map)),
    element('small', {}, mb(map.size)),
    element('div', { class: 'buttons' }, remove),
  );
}

export function mapsSection(ask: Ask): HTMLElement {
  const rows = maps().map((map) => mapRow(map, ask));
  return section(
    'menu.maps',
    rows.length > 0 ? element('ul', { class: 'stored-maps' }, ...rows) : element('p', {}, t('menu.deleteMapEmpty')),
    hint('menu.deleteMapHint'),
  );
}

/**
 * The question before a map is deleted, which takes the place of the page: an installed app can suppress the browser's
 * dialogs.
 */
export function mapDeletionQuestion(page: HTMLElement): { block: HTMLElement; ask: Ask } {
  const block = element('div', { id: 'set-confirm', attributes: { hidden: true } });

  function ask(map: OpenMap, opener: HTMLElement): void {
    const problem = element('p', { class: 'problem', attributes: { role: 'alert' } });
    const yes = button(t('menu.deleteMapYes'), remove, { class: 'danger' });
    const no = button(t('menu.deleteMapNo'), () => show(page, block, opener));

    async function remove(): Promise<void> {
      yes.disabled = no.disabled = true;
      problem.textContent = await removeMap(map.code);
      yes.disabled = no.disabled = false;
      inheritFocus(yes);
    }

    fill(
      block,
      element('p', {}, t('menu.deleteMapConfirmOne', { country: nameOf(map) })),
      problem,
      element('div', { class: 'buttons' }, yes, no),
    );
    show(block, page, no);
  }

  return { block, ask };
}

function show(part: HTMLElement, instead: HTMLElement, focus: HTMLElement): void {
  instead.hidden = true;
  part.hidden = false;
  focus.focus();
  shieldFromDoubleTap(part);
}

/** Deletes a map and reloads the game, or returns why it couldn't. */
async function removeMap(code: string): Promise<string> {
  try {
    await mapClient.remove(code);
    clearStored('map');
    location.replace(location.pathname);
    return '';
  } catch (error) {
    console.warn('térképtörlés:', error);
    return isInUse(error) ? t('setup.otherTab') : (error as Error).message;
  }
}
