import { element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { percent } from '../../game/player/share';
import type { WoodcutRun } from './favagas';
import './treebar.css';

/** The tree's name, a notch for each deep cut that it takes, and the swings that are left. */
export function treeBar(tree: Readonly<WoodcutRun>, strikes: number): { node: HTMLElement; paint: () => void } {
  const notches = Array.from({ length: tree.kell }, () => element('i', {}, element('b')));
  const swings = element('span');
  const node = element(
    'div',
    { class: 'tree-bar' },
    element('strong', {}, t(`wood.tree.${tree.fa}`)),
    element('span', { class: 'notches', attributes: { 'aria-hidden': 'true' } }, ...notches),
    swings,
  );
  function paint(): void {
    swings.textContent = t('wood.strikes', { n: Math.max(0, strikes - tree.csapas), max: strikes });
    for (const [i, { firstElementChild: cut }] of notches.entries()) {
      (cut as HTMLElement).style.width = percent(Math.min(1, Math.max(0, tree.melyseg - i)));
    }
  }
  paint();
  return { node, paint };
}
