import { element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import '../battle/healthbar.css';

export interface ScoreBar {
  node: HTMLElement;
  set: (points: number) => void;
}

/** The points so far and the goal, on a bar like that of a fighter's health. */
export function pontSzamlalo(goal: number): ScoreBar {
  const number = element('span', { class: 'score-number' });
  const track = element('span', { class: 'health-track' }, element('i'), element('i'));
  const node = element('div', { class: 'health score' }, element('strong', {}, t('target.score')), number, track);
  const set = (points: number) => {
    number.textContent = `${points} / ${goal}`;
    node.classList.toggle('full', points >= goal);
    node.style.setProperty('--left', `${Math.min(100, (100 * points) / goal)}%`);
  };
  set(0);
  return { node, set };
}
