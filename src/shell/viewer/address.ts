import { clamp, type GeoPoint } from '../../map/earth/geo';

/** The view that the game starts with; angles in degrees. */
export interface StartView extends GeoPoint {
  zoom: number;
  yaw: number;
  pitch: number;
  /** Whether the address names the view. */
  explicit: boolean;
}

export interface StartLimits {
  minZoom: number;
  maxZoom: number;
  pitchDeg: number;
}

const DEFAULT_ZOOM = 16;

/** An empty field has been read as 0. */
const isNumber = (value: number | undefined): value is number => Number.isFinite(value);

/** Far off the Earth the search for a view's tiles would never end. */
const onEarth = ({ lat, lon }: GeoPoint): GeoPoint => ({ lat: clamp(lat, -90, 90), lon: clamp(lon, -180, 180) });

/** Reads the view from the page's address: the fragment that the running map writes, else the query. */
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

/** The view as the address carries it. */
export function viewHash({ lat, lon }: GeoPoint, zoom: number, yawDeg: number, pitchDeg: number): string {
  const turn = Math.round(yawDeg) % 360;
  return `#${[zoom.toFixed(1), lat.toFixed(5), lon.toFixed(5), turn, Math.round(pitchDeg)].join('/')}`;
}
