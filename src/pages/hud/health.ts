import { isLoggedIn } from '../../foundation/client/auth';
import { CONFIG } from '../../foundation/config/config';
import { element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { player } from '../../game/player/player';
import { percent, shareOf, standingOf, type Standing } from '../../game/player/share';
import './health.css';

const hpState = (hp: number, max: number): Standing => standingOf(shareOf(hp, max), CONFIG.marker.health);

/** Shows in a bar how much health is left. The bar is a box of the class `hp-bar` that contains the fill. */
export function paintHpBar(bar: HTMLElement, hp: number, max: number): void {
  const fill = bar.firstElementChild;
  if (fill instanceof HTMLElement) fill.style.width = percent(shareOf(hp, max));
  bar.dataset.standing = hpState(hp, max);
  bar.title = t('ui.health', { hp, max });
}

const marker = () => document.getElementById('marker');

/** Gives the marker's ring the colour of the player's health, and the theme's when nobody is signed in. */
export function paintMarkerRing(): void {
  const ring = marker();
  if (!ring) return;
  if (isLoggedIn()) ring.dataset.standing = hpState(player.hp, player.max);
  else delete ring.dataset.standing;
}

/** Puts the player's name and health over the marker. */
export function wireHealthBar(): HTMLElement {
  const name = element('span', { id: 'marker-name' });
  const bar = element('div', { class: 'hp-bar' }, element('span'));
  const plate = element('div', { id: 'marker-plate' }, name, CONFIG.marker.health.show && bar);
  marker()?.append(plate);
  player.onNameChange((text) => void (name.textContent = text));
  player.onChange((hp, max) => {
    paintHpBar(bar, hp, max);
    paintMarkerRing();
  });
  return plate;
}
