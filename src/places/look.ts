import { CONFIG } from '../foundation/config/config';
import type { PlaceType, PlaceTypeRow } from '../foundation/config/config.placetypes';
import { t } from '../foundation/text/strings';
import { iconUrl } from './made/custompoi';
import type { PlaceItem } from './types';

type AnyType = PlaceItem['type'] | PlaceType;

export const poiLabel = (type: AnyType): string => t(`poi.${type}`);

/** Old records may name a type that the game no longer has. */
export function poiIconUrl(type: string): string {
  const row: PlaceTypeRow | undefined = CONFIG.poi.types[type as PlaceType];
  return `icons/poi/${row?.icon ?? CONFIG.poi.fallbackIcon}`;
}

/** The picture on the place's pin. */
export const poiPinIcon = (place: PlaceItem): string =>
  place.type === 'custom' ? iconUrl(place) : poiIconUrl(place.type);

/** What the place is; a notice of the game server brings its own title. */
export const poiHeading = (place: PlaceItem): string => (place.type === 'custom' && place.name) || poiLabel(place.type);
