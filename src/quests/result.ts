import { button, type Child, element } from '../foundation/page/element';
import { inheritFocus } from '../foundation/page/focus';
import { shieldFromDoubleTap } from '../foundation/page/haste';
import { t } from '../foundation/text/strings';
import type { CardContext } from '../places/card/screen';
import './result.css';

/** How a trial ended: won, lost, or out of time. */
export type ResultMark = '★' | '✕' | '⌛';

/** The result of a trial in the card, with the button that leads back. */
export function resultView(
  { pop }: Pick<CardContext, 'pop'>,
  mark: ResultMark,
  title: string,
  ...more: Child[]
): HTMLElement {
  const back = button(t('quest.back'), pop, { class: 'main-button' });
  const result = element(
    'div',
    { class: 'trial-result', attributes: { role: 'status', 'data-mark': mark } },
    element('span', { class: 'mark', attributes: { 'aria-hidden': 'true' } }, mark),
    element('strong', {}, title),
    ...more,
    element('div', { class: 'buttons' }, back),
  );
  // By then the result stands in the card, and the button that led here is gone.
  queueMicrotask(() => {
    // The whole window, since a tap beside the card would close it.
    shieldFromDoubleTap(result.closest('.window') ?? result);
    inheritFocus(back);
    result.scrollIntoView({ block: 'nearest' });
  });
  return result;
}

/** Lines of what a trial brought or took. */
export const resultLines = (lines: readonly string[]): HTMLElement =>
  element('ul', { class: 'gains' }, ...lines.map((line) => element('li', {}, line)));
