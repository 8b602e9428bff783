import { element } from '../../foundation/page/element';
import { t, type TextKey } from '../../foundation/text/strings';
import { player } from '../../game/player/player';
import { percent, shareOf } from '../../game/player/share';
import './progress.css';

export const rankName = (): string => t(player.rank as TextKey);

/** The experience gathered for the next level. */
export function xpText(): string {
  const { inLevel, next } = player.progress;
  return t('level.progress', { xp: inLevel, next });
}

/** How far the player is on the way to the next level; full at the top. */
export function xpBar(): HTMLElement {
  const { inLevel, next } = player.progress;
  const fill = element('div');
  fill.style.width = percent(next > 0 ? shareOf(inLevel, next) : 1);
  return element('div', { class: 'xp-bar' }, fill);
}
