import { CONFIG } from '../../foundation/config/config';
import { flatDistance, type GeoPoint } from '../../map/earth/geo';
import { kinaldATerkepet } from '../../maps/offers';
import { viewer } from '../../view/live';
import { placesChanged } from '../list/list';

/** A pin further than this many metres from the position belongs to another place. */
const SPOT_TOL_M = 25;
/** How long the game waits for a pin to show, while the view glides there and its tiles load. */
const SPOT_WAIT_MS = 15_000;
const POI_SHOW_ZOOM = 16;

/** Where a pin is to pulse. */
interface PoiSpot extends GeoPoint {
  /** When the pulse ends; 0 until the pin is there. */
  until: number;
  deadline: number;
}

let poiSpot: PoiSpot | undefined;

/** Moves the view to a place and lets its pin pulse. Without a position, as in an old record, nothing happens. */
export function showOnMap(lon: number | null | undefined, lat: number | null | undefined): void {
  const map = viewer();
  if (!map || lon == null || lat == null) return;
  const { cam, tiles } = map;
  cam.stopFollow();
  cam.setView(lon, lat, Math.max(cam.targetZoom, POI_SHOW_ZOOM), { immediate: false });
  tiles.requestUpdate();
  placesChanged();
  spotPoi(lon, lat);
  void kinaldATerkepet(lon, lat, () => showOnMap(lon, lat));
}

/** Lets the pin at a place pulse as soon as it shows. */
export function spotPoi(lon: number, lat: number): void {
  poiSpot = { lon, lat, until: 0, deadline: Date.now() + SPOT_WAIT_MS };
}

/** The pin that pulses now. Called in each frame, since pins change while the view glides to them. */
export function spotTarget<P extends { shown: boolean; item: GeoPoint }>(pins: readonly P[]): P | undefined {
  if (!poiSpot) return undefined;
  const now = Date.now();
  if (now >= (poiSpot.until || poiSpot.deadline)) {
    poiSpot = undefined;
    return undefined;
  }
  let nearest: P | undefined;
  let least = SPOT_TOL_M;
  for (const pin of pins) {
    const away = pin.shown ? flatDistance(poiSpot, pin.item) : Infinity;
    if (away > least || (away === least && nearest)) continue;
    nearest = pin;
    least = away;
  }
  if (nearest) poiSpot.until ||= now + CONFIG.poi.spotMs;
  return nearest;
}
