import { element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { percMp } from '../../quests/clock';
import type { HarvestRun } from './aratas';
import './fieldbar.css';

/** The last seconds, in which the clock warns the player. */
const LAST_SECONDS = 8;
/** The fewest clean swings in a row that count as momentum. */
const MOMENTUM = 2;

/** The rows that are reaped, the time that is left, and the momentum of clean swings. */
export function fieldBar(field: Readonly<HarvestRun>): { node: HTMLElement; paint: () => void; tick: () => void } {
  const rows = element('span');
  const clock = element('strong', { attributes: { role: 'timer' } });
  const momentum = element('span', { class: 'momentum' });
  const node = element('div', { class: 'field-bar' }, rows, clock, momentum);
  let shown: number | undefined;
  function tick(): void {
    const seconds = Math.ceil(field.ido);
    if (seconds === shown) return;
    shown = seconds;
    clock.textContent = percMp(seconds * 1000);
    clock.classList.toggle('urgent', seconds <= LAST_SECONDS);
  }
  function paint(): void {
    const { levagott, rendek, sorozat } = field;
    rows.textContent = t('harvest.rows', { n: levagott, max: rendek });
    momentum.textContent = sorozat >= MOMENTUM ? t('harvest.combo', { n: sorozat }) : '';
  }
  tick();
  paint();
  return { node, paint, tick };
}
