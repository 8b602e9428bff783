import { element } from '../../foundation/page/element';
import { percent, shareOf } from '../../game/player/share';
import { type FishFight, savban } from './fight';
import '../daily/meter.css';
import './fishing.css';

/** The distance from either end of the scale at which the fish is nearly lost. */
const DANGER = 0.12;

/** Shows the tension of the line, the green band in which the player must keep it, and how tired the fish is. */
export function tensionStrip(): { node: HTMLElement; paint: (fight: FishFight) => void } {
  const band = element('b');
  const needle = element('i', { class: 'marker' });
  const strip = element('div', { class: 'swing-meter' }, band, needle);
  const done = element('i');
  const node = element(
    'div',
    { class: 'tension', attributes: { 'aria-hidden': 'true' } },
    strip,
    element('div', { class: 'tired' }, done),
  );
  return {
    node,
    paint(fight) {
      const { p, kozep, sav, gyujt, kell } = fight;
      band.style.width = percent(sav);
      band.style.transform = `translateX(${percent((kozep - 0.5) / sav)})`;
      needle.style.transform = `translateX(${percent(p)})`;
      strip.classList.toggle('jo', savban(fight));
      strip.classList.toggle('veszely', p < DANGER || p > 1 - DANGER);
      done.style.transform = `scaleX(${shareOf(gyujt, kell)})`;
    },
  };
}
