import { element } from '../../foundation/page/element';
import './healthbar.css';

const LOW = 0.3;

export interface HealthBar {
  node: HTMLElement;
  set: (hp: number) => void;
}

/** A fighter's health. The part that a blow takes stays visible for a moment. */
export function healthBar(name: string, max: number, side: 'me' | 'foe'): HealthBar {
  const number = element('span', { class: 'sr-only' });
  const track = element('span', { class: 'health-track' }, element('i'), element('i'));
  const node = element('div', { class: `health ${side}` }, element('strong', {}, name), number, track);
  const set = (hp: number) => {
    const left = Math.max(0, hp);
    const share = max > 0 ? left / max : 0;
    number.textContent = `${left} / ${max}`;
    node.title = `${name}: ${number.textContent}`;
    node.classList.toggle('low', share <= LOW);
    node.style.setProperty('--left', `${share * 100}%`);
  };
  set(max);
  return { node, set };
}
