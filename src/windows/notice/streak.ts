import { element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { artIcon } from '../pictures';

export interface StreakProgress {
  /** The number of today's gift, from 1. */
  nap: number;
  napok: number;
}

export function noticeStreak({ nap, napok }: StreakProgress): HTMLElement | undefined {
  if (!(napok > 0)) return undefined;
  const today = Math.min(napok, Math.max(1, Math.round(nap) || 1));
  const day = (n: number) => {
    const state = n < today ? 'done' : n === today ? 'today' : 'pending';
    return element('li', { class: state }, artIcon(n === napok ? 'poi/treasure' : 'coin'), String(n));
  };
  const label = t('daily.streakLabel');
  return element(
    'div',
    { class: 'streak', attributes: { role: 'img', 'aria-label': `${label}: ${today}/${napok}` } },
    element('h3', {}, label),
    element('ol', {}, ...Array.from({ length: napok }, (_, i) => day(i + 1))),
  );
}
