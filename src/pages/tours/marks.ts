import type { PerspectiveCamera } from 'three';
import { isLoggedIn } from '../../foundation/client/auth';
import { CONFIG } from '../../foundation/config/config';
import { element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { tourCfg } from '../../game/missions/settings';
import type { GeoPoint, WorldPoint } from '../../map/earth/geo';
import { metersTo } from '../../map/earth/gpsfix';
import { Mark, Marks } from '../../places/pins/marks';
import { Pin } from '../../places/pins/pin';
import { hasPinNear } from '../../places/pins/pins';
import { Sight } from '../../places/pins/sight';
import type { BootPlace } from '../../places/types';
import { viewer } from '../../view/live';
import { showTour, turaPin } from './boot';
import { chosenRoute } from './offer';
import { playersTour } from './route';
import './marks.css';

interface Stop extends WorldPoint {
  /** From 1. */
  i: number;
  total: number;
  isNext: boolean;
}

/** A numbered stop of the taken tour. */
class StopMark extends Mark<Stop> {
  constructor(stop: Stop) {
    super(stop, 'tour-stop');
    this.bind(stop);
  }

  override bind(stop: Stop): void {
    super.bind(stop);
    const { i, total, isNext } = stop;
    this.button.textContent = String(i);
    this.button.setAttribute('aria-label', t('tour.reachedNo', { i, total }));
    this.button.classList.toggle('next', isNext);
    this.setOrder(isNext ? TOP : 0);
  }

  tap = showTour;
}

/** The flag at a tour's end. */
class FinishMark extends Mark<WorldPoint> {
  constructor(at: WorldPoint) {
    const alt = t('tour.finish');
    super(at, 'poi-pin', element('img', { attributes: { src: 'icons/poi/tourEnd.png', alt } }));
    this.button.id = 'tura-cel';
    this.button.title = alt;
    this.setOrder(TOP);
  }

  tap = showTour;
}

/** Boot and flag are hidden if a place's pin is nearer than this, in pixels: they would take the taps meant for it. */
const TURA_ATFEDES = 20;
/** Pixels outside the screen where a mark still stands. */
const MARGIN = 40;
/** In front of the pins of all places. */
const TOP = 1000;

const sight = new Sight();
const stops = new Marks<Stop, StopMark>(
  ({ i }) => String(i),
  (stop) => new StopMark(stop),
);
let boot: BootPlace | undefined;
let bootMark: Pin | undefined;
let finish: WorldPoint | undefined;
let finishMark: FinishMark | undefined;

/** Updates the marks to the present state of the tour. */
export function renewMarks(): void {
  const proj = viewer()?.proj;
  if (!proj) return;
  const onMap = ({ lon, lat }: GeoPoint): WorldPoint => ({ x: proj.x(lon), z: proj.z(lat) });
  const taken = playersTour();
  const points = taken?.cps ?? chosenRoute()?.checkpoints ?? [];
  const last = points.at(-1);
  finish = last && onMap(last);
  if (finish) {
    finishMark ??= new FinishMark(finish);
    finishMark.bind(finish);
  }
  // The last stop gets no number, since the flag stands there.
  const { next = 0, cps = [] } = taken ?? {};
  const ahead = cps.slice(next, -1);
  stops.bind(ahead.map((at, k) => ({ ...onMap(at), i: next + k + 1, total: cps.length, isNext: k === 0 })));
  renewBoot();
}

/** Updates the boot's pin; the places around it may have changed. */
export function renewBoot(): void {
  boot = turaPin();
  if (!boot) return;
  if (!bootMark) {
    bootMark = new Pin(boot, showTour);
    bootMark.button.id = 'tura-csizma';
    bootMark.setOrder(TOP);
  }
  bootMark.bind(boot);
}

/** Where a mark stands on the screen; nowhere if a place that can be won needs the room. */
function freePoint(place: WorldPoint) {
  const seen = sight.look(place, MARGIN);
  return seen && !hasPinNear(seen, TURA_ATFEDES) ? seen : undefined;
}

/** Moves the marks with the map. Runs in each frame. */
export function updateTourMarks(camera: PerspectiveCamera): void {
  const map = viewer();
  if (!map || !(boot || finish || bootMark?.shown || finishMark?.shown)) return;
  const shows = isLoggedIn();
  const full = shows && map.cam.zoom >= CONFIG.poi.minZoom;
  sight.aim(map.scene, camera);

  const isNear = boot !== undefined && metersTo(boot) <= tourCfg().radius;
  bootMark?.setNear(isNear);
  // A player who stands at the boot sees it at every zoom.
  bootMark?.showAt(boot && shows && (full || isNear) ? freePoint(boot) : undefined);
  finishMark?.showAt(finish && full ? freePoint(finish) : undefined);
  for (const stop of stops.list) stop.showAt(full ? sight.look(stop.item, MARGIN) : undefined);
}
