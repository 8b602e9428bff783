import { wantsLessMotion } from '../../foundation/device/effects';
import { element } from '../../foundation/page/element';
import { randomBetween } from '../../foundation/rng';
import { kozep, offBy, play, type ScreenPoint } from './layer';

const LASTS_MS = 1750;
const STILL_MS = 400;
const RINGS = 3;
const EMBERS = 18;

/** Shows a celebration on the pin of a place just won; resolves when it is over. */
export async function unnepel(pin: Element): Promise<void> {
  const at = kozep(pin);
  if (!at) return;
  pin.classList.add('mine', 'unnep');
  const isStill = wantsLessMotion();
  if (!isStill) {
    for (let i = 0; i < RINGS; i++) sendRing(at, i * 280);
    for (let i = 0; i < EMBERS; i++) throwEmber(at, (i / EMBERS) * 2 * Math.PI + randomBetween(0, 0.4));
  }
  await new Promise((resolve) => setTimeout(resolve, isStill ? STILL_MS : LASTS_MS));
  pin.classList.remove('unnep');
}

function sendRing(at: ScreenPoint, delay: number): void {
  const frames = [
    { transform: 'scale(0.35)', opacity: 0.95 },
    { transform: 'scale(3.2)', opacity: 0 },
  ];
  const timing = { duration: 1150, delay, easing: 'cubic-bezier(.2,.6,.35,1)' };
  play(element('span', { class: 'fx-gyuru' }), at, frames, timing);
}

/** Throws an ember from the pin: it rises a little and falls. */
function throwEmber(at: ScreenPoint, angle: number): void {
  const far = randomBetween(46, 110);
  const [x, y] = [Math.cos(angle) * far, Math.sin(angle) * far * 0.8];
  const frames = [
    { transform: offBy(0, 0, 1), opacity: 1 },
    { transform: offBy(x, y - 18, 0.9), opacity: 1, offset: 0.55 },
    { transform: offBy(x * 1.15, y + 26, 0.3), opacity: 0 },
  ];
  const timing = { duration: randomBetween(900, 1350), delay: randomBetween(120, 240), easing: 'ease-out' };
  play(element('span', { class: 'fx-parazs' }), at, frames, timing);
}
