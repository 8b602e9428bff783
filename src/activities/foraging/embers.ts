import { bekapcsolva } from '../../foundation/device/effects';
import { element } from '../../foundation/page/element';
import { between } from '../../foundation/rng';

/** Embers rise from the foot of the stage and are gone. */
export function emberBurst(stage: HTMLElement, n: number): void {
  if (!bekapcsolva()) return;
  for (let i = 0; i < n; i++) {
    const ember = element('i', { class: 'ember' });
    ember.style.left = `${between(10, 90)}%`;
    ember.style.width = `${between(3, 7)}px`;
    stage.append(ember);
    const flight = ember.animate(
      [
        { opacity: 0 },
        { opacity: 1, offset: 0.15 },
        { opacity: 0, transform: `translate(${between(-23, 23)}px, -150px)` },
      ],
      { delay: between(0, 450), duration: between(1200, 2100), easing: 'ease-out', fill: 'backwards' },
    );
    flight.addEventListener('finish', () => ember.remove());
  }
}
