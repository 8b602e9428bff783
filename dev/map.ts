/**
 * The running map without the game around it: /dev/map.html?map=<address of a map file>&theme=medieval&daytime=day
 * &weather=clear&lat=&lon=&z=&pitch=&yaw=&buildings=1&tour=1
 */
import { CONFIG } from '../src/foundation/config/config';
import type { WeatherConditions } from '../src/foundation/weather';
import type { LonLat } from '../src/map/file/types';
import { MapClient } from '../src/map/worker/mapclient';
import type { MapInfo } from '../src/map/worker/messages';
import { loadLabelFont } from '../src/shell/start/labelfont';
import { buildMapView } from '../src/shell/viewer/mapview';

const query = new URLSearchParams(location.search);
const number = (name: string, fallback: number) => Number(query.get(name) || fallback);

const WEATHERS: Record<string, Partial<WeatherConditions>> = {
  clear: {},
  clouds: { cloudCover: 1 },
  rain: { rain: 0.85, wind: 14 },
  storm: { rain: 1, thunder: true, wind: 14 },
  snow: { snow: 0.85, wind: 6 },
  fog: { fog: true, wind: 3 },
};

/** Downloads the map file at the first visit, or with `&fresh=1`. Otherwise it is on the device already. */
async function openMap(client: MapClient, address: string): Promise<MapInfo> {
  const code = (address.split(/[?#]/)[0]?.split('/').at(-1) ?? 'map').replace(/\..*$/, '').toLowerCase();
  if (!query.has('fresh')) {
    const opened = await client.open().catch(() => null);
    const known = opened?.maps.find((map) => map.code === code);
    if (known) return known;
  }
  return (await client.download(new URL(address, location.href).href, code)).info;
}

function loadTheme(name: string): Promise<void> {
  const link = document.createElement('link');
  link.rel = 'stylesheet';
  link.href = `themes/${name}.css`;
  const loaded = new Promise<void>((resolve) => {
    link.addEventListener('load', () => resolve());
    link.addEventListener('error', () => resolve());
  });
  document.head.append(link);
  return loaded;
}

/** A walk around the start, to see how a tour's route is drawn. */
function walkAround({ lat, lon }: { lat: number; lon: number }): LonLat[] {
  return Array.from({ length: 25 }, (_, i) => {
    const turn = (i / 20) * Math.PI * 2;
    return [lon + 0.0022 * Math.cos(turn), lat + 0.0014 * Math.sin(turn)];
  });
}

document.documentElement.dataset['daytime'] = query.get('daytime') ?? 'day';
const client = new MapClient();
const [info] = await Promise.all([
  openMap(client, query.get('map') ?? '/data/maps/hu.map'),
  loadTheme(query.get('theme') ?? 'medieval').then(loadLabelFont),
]);

const origin = { lat: number('lat', info.startPosition.lat), lon: number('lon', info.startPosition.lon) };
const view = {
  zoom: number('z', CONFIG.view.startZoom),
  yaw: number('yaw', 0),
  pitch: number('pitch', CONFIG.view.pitchDeg),
};
const host = document.querySelector<HTMLElement>('#map') as HTMLElement;
const { viewer, loop } = buildMapView(host, {
  client,
  origin,
  start: { ...origin, ...view, explicit: true },
  bounds: info.bbox,
  isPlaced: () => true,
  hidden: query.has('buildings') ? [] : CONFIG.layers.hidden,
});
viewer.scene.setWeather(WEATHERS[query.get('weather') ?? 'clear'] ?? {});
if (query.has('tour')) viewer.tourRoute.set(walkAround(origin), { walked: 200 });
void loop.start();

/** For trying things from the console. */
Object.assign(window, { viewer, scene: viewer.scene, view: viewer.cam });
