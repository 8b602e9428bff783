import { isLoggedIn } from '../../foundation/client/auth';
import { CONFIG } from '../../foundation/config/config';
import { tourCfg } from '../../game/missions/settings';
import type { TourState } from '../../game/missions/state';
import { tour, tourWalked } from '../../game/missions/tours';
import { nearestBetween } from '../../game/missions/tourwalk';
import { clamp, type GeoPoint } from '../../map/earth/geo';
import { current } from '../../map/earth/gpsfix';
import type { LonLat } from '../../map/file/types';
import { viewer, type Viewer } from '../../view/live';
import { chosenRoute } from './offer';

/** The view of a whole route: its longer side times `times`, plus `meters`, and never closer than `maxZoom`. */
const ROOM = { times: 1.5, meters: 60, maxZoom: 17 };
/** Added to the lowest zoom at which the route's stops show: rounding may leave the view slightly below its zoom. */
const ZOOM_MARGIN = 0.05;

/** The tour of the signed-in player. */
export const playersTour = (): TourState | null => (isLoggedIn() ? tour() : null);

/** The point of a path that is nearest to a position, with its distance in metres. */
export function turaUtPont(path: readonly LonLat[], at: GeoPoint): (GeoPoint & { d: number }) | undefined {
  let nearest: (GeoPoint & { d: number }) | undefined;
  let [from] = path;
  for (const to of path.slice(1)) {
    if (!from) break;
    const point = nearestBetween({ lon: from[0], lat: from[1] }, { lon: to[0], lat: to[1] }, at);
    if (!nearest || point.d < nearest.d) nearest = point;
    from = to;
  }
  return nearest;
}

/** Draws the player's marker on the tour's path if that is within the position's error. No rule uses that point. */
export function turaIgazit(): void {
  const view = viewer();
  const at = current();
  if (!view || !at) return;
  const taken = playersTour();
  const { snapMinMeters, snapMaxMeters } = CONFIG.missions.tour;
  const on = taken?.started ? turaUtPont(taken.path, at) : undefined;
  const isNear = on && on.d <= clamp(at.accuracy ?? 0, snapMinMeters, snapMaxMeters);
  view.scene.setMarkerShow(isNear ? on.lon : null, isNear ? on.lat : null);
  const { x, z } = view.scene.markerShown;
  view.cam.followTarget = { x, z };
}

/** Keeps the map from zooming out so far that neither the route nor its marks could be read. */
function limitZoom({ cam, tiles }: Viewer, isOnTour: boolean): void {
  const { minZoom } = CONFIG.view;
  const least = isOnTour ? Math.max(minZoom, tourCfg().minZoom) : minZoom;
  if (cam.minZoom === least) return;
  cam.minZoom = least;
  cam.zoomBy(0);
  tiles.requestUpdate();
}

/** Draws the route of the tour on the map, or else the preview of one. */
export function turaRajz(): void {
  const view = viewer();
  if (!view) return;
  const taken = playersTour();
  if (taken) view.tourRoute.set(taken.path, { walked: tourWalked(taken) });
  else view.tourRoute.set(chosenRoute()?.path ?? null, { preview: true });
  limitZoom(view, taken !== null);
  turaIgazit();
}

/** Shows a whole route. */
export function turaMutat(path: readonly LonLat[]): void {
  const view = viewer();
  if (!view) return;
  const { cam, proj, scene, tiles } = view;
  const lons = path.map(([lon]) => lon);
  const lats = path.map(([, lat]) => lat);
  const [west, east, south, north] = [Math.min(...lons), Math.max(...lons), Math.min(...lats), Math.max(...lats)];
  const size = Math.max(proj.x(east) - proj.x(west), proj.z(south) - proj.z(north)) * ROOM.times + ROOM.meters;
  const least = Math.max(cam.minZoom, CONFIG.poi.minZoom + ZOOM_MARGIN);
  const zoom = clamp(proj.zoomFor(size / Math.max(1, Math.min(scene.w, scene.h))), least, ROOM.maxZoom);
  cam.stopFollow();
  cam.setView((west + east) / 2, (south + north) / 2, zoom, { immediate: false });
  tiles.requestUpdate();
}
