import { poiDisplayName } from '../../foundation/config/helpers';
import { element } from '../../foundation/page/element';
import type { PlaceItem } from '../types';
import { poiHeading, poiLabel, poiPinIcon } from '../look';
import { Mark } from './marks';

/** What the pin shows of its place, by CSS class. */
const stateOf = (place: PlaceItem) => ({
  mine: place.owned === 'mine',
  owned: place.owned === 'other',
  siege: 'siege' in place && place.siege,
  kesz: 'kesz' in place && place.kesz,
  treasure: place.type === 'treasure',
});

export class Pin extends Mark<PlaceItem> {
  private readonly icon: HTMLImageElement;
  private near = false;

  constructor(
    place: PlaceItem,
    private readonly open: (place: PlaceItem) => void,
  ) {
    // When a pin is used again for another place, a picture that comes a frame later would make it blink.
    const icon = element('img', { attributes: { decoding: 'sync' } });
    super(place, 'poi-pin', element('span', { class: 'poi-ring' }), icon, element('span', { class: 'poi-flag' }));
    this.icon = icon;
    this.bind(place);
  }

  override bind(place: PlaceItem): void {
    super.bind(place);
    const icon = poiPinIcon(place);
    if (this.icon.getAttribute('src') !== icon) this.icon.src = icon;
    this.icon.alt = poiLabel(place.type);
    this.button.title = poiDisplayName(place) || poiHeading(place);
    for (const [name, on] of Object.entries(stateOf(place))) this.button.classList.toggle(name, on);
  }

  /** Shows whether the place is within the player's reach. Returns whether that has changed. */
  setNear(near: boolean): boolean {
    this.item.near = near;
    if (near === this.near) return false;
    this.near = near;
    this.button.classList.toggle('near', near);
    if (near) this.button.classList.remove('still');
    return true;
  }

  /** Sets whether the pin pulses because the player was just led to it. */
  setSpotted(on: boolean): void {
    this.button.classList.toggle('spotted', on);
  }

  tap(): void {
    this.open(this.item);
  }
}
