import { type GeoEnvironment, kornyezet } from '../../map/earth/geohelp';
import { nativ, nev } from '../../platform/platform';

/** The device and browser that the game runs in. */
export function environment(): GeoEnvironment {
  const { userAgent: ua, maxTouchPoints: touch } = navigator;
  const standalone = 'standalone' in navigator && navigator.standalone === true;
  return kornyezet({ ua, nativ, platform: nev, touch, standalone });
}
