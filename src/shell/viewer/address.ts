import { asText, registerClear, storedRecord } from '../../foundation/stored';
import { clamp, type GeoPoint } from '../../map/earth/geo';
import type { TpsCamera } from '../../view/camera/camera3d';
import type { Viewer } from '../../view/live';

/** The view that the game starts with; angles in degrees. */
export interface StartView extends GeoPoint {
  zoom: number;
  yaw: number;
  pitch: number;
  /** Whether the address or this tab named the view. */
  explicit: boolean;
}

export interface StartLimits {
  minZoom: number;
  maxZoom: number;
  pitchDeg: number;
}

const DEFAULT_ZOOM = 16;

/** True for an empty field too, which `Number` reads as 0. */
const isNumber = (value: number | undefined): value is number => Number.isFinite(value);

/** Keeps a point on the Earth: for a view far outside, the search for tiles would never end. */
const onEarth = ({ lat, lon }: GeoPoint): GeoPoint => ({ lat: clamp(lat, -90, 90), lon: clamp(lon, -180, 180) });

/** Reads the view from an address: the fragment as `viewText` writes it, else the query. */
export function initialView({ hash, search }: { hash: string; search: string }, limits: StartLimits): StartView {
  const within = (zoom: number) => clamp(zoom, limits.minZoom, limits.maxZoom);
  const start = { lat: 0, lon: 0, zoom: within(DEFAULT_ZOOM), yaw: 0, pitch: limits.pitchDeg, explicit: false };

  const fields = hash.replace(/^#/, '').split('/').map(Number);
  const [zoom, lat, lon, yaw, pitch] = fields;
  if (isNumber(zoom) && isNumber(lat) && isNumber(lon)) {
    const turned = isNumber(yaw) && isNumber(pitch) ? { yaw, pitch } : {};
    return { ...start, ...turned, ...onEarth({ lat, lon }), zoom: within(zoom), explicit: true };
  }

  const query = new URLSearchParams(search);
  const named = { lat: Number(query.get('lat') ?? Number.NaN), lon: Number(query.get('lon') ?? Number.NaN) };
  if (!isNumber(named.lat) || !isNumber(named.lon)) return start;
  return { ...start, ...onEarth(named), zoom: within(Number(query.get('z')) || DEFAULT_ZOOM), explicit: true };
}

/** The camera's view in one line of text, or the same view of another place. */
export function viewText(
  cam: Pick<TpsCamera, 'center' | 'zoom' | 'yawDeg' | 'pitchDeg'>,
  { lat, lon }: GeoPoint = cam.center(),
): string {
  const turn = Math.round(cam.yawDeg) % 360;
  return [cam.zoom.toFixed(1), lat.toFixed(5), lon.toFixed(5), turn, Math.round(cam.pitchDeg)].join('/');
}

/** The view that a reload comes back to. */
const storedView = storedRecord<string>({ name: 'view', read: asText, text: true, tab: true });
let mayKeep = true;

/** Deletes the stored view. After that, this page stores none, not even when it reloads. */
export function forgetView(): void {
  mayKeep = false;
  storedView.clear();
}

registerClear(forgetView, 'view');

/**
 * Stores the view only when the page gets hidden, so as not to record the player's walk. The stored centre is the
 * player's position, not the map's centre: the next start shows the player there until a position arrives, wherever the
 * map was panned to.
 */
export function keepView({ cam, scene }: Viewer): void {
  const keep = () => storedView.set(viewText(cam, scene.markerLonLat ?? undefined));
  document.addEventListener('visibilitychange', () => document.hidden && mayKeep && keep());
}

/** The view that the page's address asks for, else the one that this tab stored last. */
export function takeView(limits: StartLimits): StartView {
  const asked = initialView(location, limits);
  if (!asked.explicit) return initialView({ hash: storedView.get() ?? '', search: '' }, limits);
  // Removes the view from the address: browsers record every address, and pass it on to the player's other devices.
  const address = new URL(location.href);
  address.hash = '';
  for (const name of ['lat', 'lon', 'z']) address.searchParams.delete(name);
  history.replaceState(history.state, '', address);
  return asked;
}
