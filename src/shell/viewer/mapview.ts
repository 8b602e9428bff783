import { CONFIG } from '../../foundation/config/config';
import { Projection, type GeoPoint } from '../../map/earth/geo';
import type { GeoBBox } from '../../map/file/types';
import { rad2deg, TpsCamera } from '../../view/camera/camera3d';
import { setViewer, type Viewer } from '../../view/live';
import { markerElement } from '../../view/scene/markerelement';
import { MapScene } from '../../view/scene/scene3d';
import { Theme } from '../../view/theme/theme3d';
import { TourRoute } from '../../view/tour/tour3d';
import type { StartView } from './address';
import { IntroFog } from './introfog';
import { MainLoop } from './loop';
import { CoverageFog } from './tiles/coverage';
import { Streaming, type StreamingOptions } from './tiles/streaming';
import { keepNamesReady } from './warmup';

export interface MapViewOptions extends Omit<StreamingOptions, 'fog' | 'onCoverage'> {
  /** The origin of the map's projection. Lengths in metres are exact at its latitude. */
  origin: GeoPoint;
  start: StartView;
  /** Where the player can pan to. */
  bounds: GeoBBox;
  /** Whether the marker stands where the player is; until then the intro fog stays. */
  isPlaced: () => boolean;
}

export interface MapView {
  viewer: Viewer;
  loop: MainLoop;
}

/** Builds the map in an element of the page; nothing moves before the map's loop starts. */
export function buildMapView(host: HTMLElement, options: MapViewOptions): MapView {
  const { origin, start, bounds, isPlaced, ...streaming } = options;
  const proj = new Projection(origin.lat, origin.lon);
  const theme = new Theme();
  const intro = new IntroFog(host, { isPlaced, onMayLift: () => tiles.requestUpdate() });
  intro.show();
  host.append(markerElement(CONFIG.marker.image));

  const scene = new MapScene(host, {
    proj,
    theme,
    labels: CONFIG.labels,
    accuracyCircle: CONFIG.marker.accuracyCircle,
    weather: CONFIG.weather,
    moon: CONFIG.moon,
    fog: CONFIG.tiles.fog,
    render: CONFIG.render,
  });
  keepNamesReady(scene);
  const tourRoute = new TourRoute(scene, proj);
  const { minZoom, maxZoom, minPitchDeg: minPitch, maxPitchDeg: maxPitch, fovDeg: fov } = CONFIG.view;
  const cam = new TpsCamera(host, { proj, minZoom, maxZoom, minPitch, maxPitch, fov, pitch: start.pitch, bounds });
  cam.setView(start.lon, start.lat, start.zoom, { yaw: start.yaw / rad2deg(1), pitch: start.pitch / rad2deg(1) });

  const fog = new CoverageFog(CONFIG.tiles.fog);
  const onCoverage = ({ nearReady }: { nearReady: boolean }) => intro.check(nearReady);
  const tiles = new Streaming({ proj, theme, scene, cam }, { ...streaming, fog, onCoverage });
  const viewer: Viewer = { proj, theme, scene, tourRoute, cam, tiles, openedWithView: start.explicit, moving: false };
  placePlayer(viewer, start);
  followSize(host, viewer);
  setViewer(viewer);
  // The worker reads the first tiles while the page gets ready.
  tiles.update(performance.now());
  return { viewer, loop: new MainLoop(viewer, tiles, fog, intro) };
}

/** Puts the player in the middle of the view until the first position arrives. */
function placePlayer({ scene, cam }: Viewer, { lon, lat }: GeoPoint): void {
  scene.setMarker(lon, lat);
  scene.setMarkerVisible(true);
  cam.followTarget = { x: scene.markerShown.x, z: scene.markerShown.z };
  cam.follow = true;
  // No shadows on phones, to spare the battery.
  scene.setShadows(!matchMedia('(pointer: coarse)').matches);
}

function followSize(host: HTMLElement, { scene, cam }: Viewer): void {
  const resize = () => {
    scene.resize();
    cam.resize();
  };
  new ResizeObserver(resize).observe(host);
  addEventListener('resize', resize);
}
