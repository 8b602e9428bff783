/*
 * Adds small elements to a stage and animates each upwards with random place, width, drift and
 * timing; each removes itself when its animation finishes. Nothing is added when `bekapcsolva`
 * says no.
 */
import { bekapcsolva } from '../../foundation/device/effects';
import { element } from '../../foundation/page/element';
import { randomBetween } from '../../foundation/rng';

/** Lets `n` embers rise from the foot of the stage and vanish. */
export function emberBurst(stage: HTMLElement, n: number): void {
  if (!bekapcsolva()) return;
  for (let i = 0; i < n; i++) {
    const ember = element('i', { class: 'ember' });
    ember.style.left = `${randomBetween(10, 90)}%`;
    ember.style.width = `${randomBetween(3, 7)}px`;
    stage.append(ember);
    // Filling backwards applies the first frame during the delay, so a waiting ember stays
    // invisible.
    const flight = ember.animate(
      [
        { opacity: 0 },
        { opacity: 1, offset: 0.15 },
        { opacity: 0, transform: `translate(${randomBetween(-23, 23)}px, -150px)` },
      ],
      { delay: randomBetween(0, 450), duration: randomBetween(1200, 2100), easing: 'ease-out', fill: 'backwards' },
    );
    flight.addEventListener('finish', () => ember.remove());
  }
}
