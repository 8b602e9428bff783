import { element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { percMp } from '../../quests/clock';
import type { HandcarRun } from './hajtany';

/** The metres to the wagon and the seconds left at which the bar begins to highlight them. */
const CLOSE = 12;
const LATE = 10;
/** The fewest good strokes in a row that the bar shows. */
const MOMENTUM = 3;

/** How far ahead the wagon is, the time that is left, and the strokes in a row. */
export function raceBar(run: Readonly<HandcarRun>): { node: HTMLElement; paint: () => void } {
  const gap = element('strong', { class: 'counter' });
  const momentum = element('span', { class: 'momentum' });
  const time = element('strong', { attributes: { role: 'timer' } });
  const node = element('div', { class: 'race-bar' }, gap, momentum, time);
  let shown = '';
  function paint(): void {
    const metres = Math.max(0, Math.round(run.sw - run.sp));
    const seconds = Math.ceil(run.ido);
    const now = `${metres} ${seconds} ${run.sorozat}`;
    if (now === shown) return;
    shown = now;
    gap.textContent = t('handcar.gap', { n: metres });
    gap.classList.toggle('close', metres <= CLOSE);
    time.textContent = percMp(1000 * seconds);
    time.classList.toggle('urgent', seconds <= LATE);
    momentum.textContent = run.sorozat >= MOMENTUM ? t('handcar.combo', { n: run.sorozat }) : '';
  }
  paint();
  return { node, paint };
}
