import type { PerspectiveCamera } from 'three';
import { isLoggedIn, online } from '../../foundation/client/auth';
import { CONFIG } from '../../foundation/config/config';
import type { GeoPoint, WorldPoint } from '../../map/earth/geo';
import { distanceSq, moveTo } from '../../view/camera/view';
import { viewer, type Viewer } from '../../view/live';
import { closeMapPlace, closePoiPopup, renewPoiPopup, showPoiPopup, updatePoiPopup } from '../card/card';
import { poiCustomN, poiDirty, poiItems, rebuildPoiList, sajatHely } from '../list/list';
import * as forage from '../made/forage';
import { helyKozel } from '../near';
import { placeId, type PlaceItem } from '../types';
import { hidePoiCounts, paintPoiCounts } from './counts';
import { face } from './face';
import { Marks } from './marks';
import { Pin } from './pin';
import { rankPoi } from './rank';
import { Sight, type PixelPoint } from './sight';
import { spotTarget } from './spot';

/** Metres that the view moves before the places are ranked anew. */
const POI_RANK_MOVE_M = 12;
/** At a zoom where only places within reach have a pin, the view must also have moved this many pixels. */
const RANK_MOVE_PX = 25;
/** While the map is dragged tiles arrive with almost every frame: the list is made anew no more often than this. */
const POI_REBUILD_MOZGAS_MS = 400;
/** Pixels outside the screen where a pin still stands. */
const MARGIN = 40;
/** Pins show this many zoom levels before `minZoom`: the view zooms ever more slowly, and the pins would come late. */
const NEARLY = 0.02;

/** Degrees by which two positions of the same place may differ. */
const SAME_PLACE = 1e-6;

/** Whether a player is signed in: without one the map shows no places. */
export const authed = isLoggedIn;

/**
 * Whether the places of the map may show: only the server knows who owns them. Places made by the game don't need it.
 */
export const poiAllowed = (): boolean => authed() && online();

const pins = new Marks<PlaceItem, Pin>(placeId, (place) => new Pin(place, showPoiPopup));

const sight = new Sight();

/** The places that may show now: all of them, or only those made by the game. Undefined while none may show. */
let allowed: readonly PlaceItem[] | undefined;
/** Whether `allowed` has only places made by the game, of whatever type. */
let forageOnly = false;
let rebuiltAt = -Infinity;
let rankedAt: WorldPoint | undefined;
/** Where the player was when the pins were last stacked by distance; NaN when they must be stacked again. */
const stackedAt: WorldPoint = { x: Number.NaN, z: Number.NaN };
/** The places around the player, which keep their pins at every zoom. */
let inReach: readonly PlaceItem[] = [];
let spotted: Pin | undefined;

/** Called in each frame. Decides which places show, and where. */
export function updatePoiPins(camera: PerspectiveCamera): void {
  const map = viewer();
  if (!map || !CONFIG.poi.enabled) return;
  face.avoidPins();
  if (!authed()) closePoiPopup();
  else if (!online()) closeMapPlace();
  if (!mayShow()) {
    hidePoiPins();
    return;
  }
  const places = currentPlaces(map);
  const full = map.cam.zoom >= CONFIG.poi.minZoom - NEARLY;
  const ranked = rank(places, map, full);
  sight.aim(map.scene, camera);
  placePins(map, full, ranked);
  paintSpotted();
  if (full) hidePoiCounts();
  else paintPoiCounts(map.cam, sight, places, inReach);
  updatePoiPopup();
}

/** Takes all places off the map until they may show again. */
export function hidePoiPins(): void {
  if (!allowed) return;
  allowed = rankedAt = undefined;
  inReach = [];
  pins.bind([]);
  hidePoiCounts();
}

const mayShow = (): boolean => poiAllowed() || (authed() && (forage.enabled() || poiCustomN() > 0));

function currentPlaces({ moving }: Viewer): readonly PlaceItem[] {
  const now = performance.now();
  const isDue = poiDirty() && (!moving || now - rebuiltAt > POI_REBUILD_MOZGAS_MS);
  if (allowed && !isDue && forageOnly === !poiAllowed()) return allowed;
  if (isDue) {
    rebuiltAt = now;
    rebuildPoiList();
  }
  forageOnly = !poiAllowed();
  allowed = forageOnly ? poiItems().filter(sajatHely) : poiItems();
  rankedAt = undefined;
  // Not only the allowed places: without a network, the card of a trial stays open though its place has no pin.
  renewPoiPopup(poiItems());
  return allowed;
}

/** Chooses anew which places get a pin if the view has moved far enough, not only zoomed or turned. True if it has. */
function rank(places: readonly PlaceItem[], { cam, proj, scene }: Viewer, full: boolean): boolean {
  const { focus, mpp } = cam;
  const step = full ? POI_RANK_MOVE_M : Math.max(POI_RANK_MOVE_M, RANK_MOVE_PX * mpp);
  if (rankedAt && distanceSq(rankedAt, focus) <= step ** 2) return false;
  rankedAt = { ...focus };
  const player = scene.marker.position;
  const { poi, missions, well, treasure } = CONFIG;
  const rules = {
    claimable: poi.maxOnScreen,
    boards: missions.maxOnScreen,
    wells: well.maxOnScreen,
    extras: poi.extraOnScreen,
    near: poi.nearMeters * proj.unitsPerMeter(player.z),
    chests: treasure.showMeters * proj.unitsPerMeter(focus.z),
  };
  pins.bind(rankPoi(places, focus, player, rules));
  return true;
}

function placePins({ scene, moving }: Viewer, full: boolean, ranked: boolean): void {
  let reachChanged = ranked;
  for (const pin of pins.list) {
    const { item } = pin;
    const near = helyKozel(item);
    if (pin.setNear(near)) reachChanged = true;
    pin.showAt(full || near ? sight.look(item, MARGIN) : undefined);
  }
  if (ranked) stackedAt.x = Number.NaN;
  // Not while the map is dragged: the order would change every few frames, which is slow in browsers.
  if (!moving && distanceSq(stackedAt, scene.marker.position) !== 0) stack(scene.marker.position);
  if (reachChanged) inReach = pins.list.filter(({ item }) => item.near).map(({ item }) => item);
}

/** Puts pins of places nearer to the player in front, in whichever direction they lie: the way there costs less. */
function stack(player: WorldPoint): void {
  moveTo(stackedAt, player);
  pins.list
    .toSorted((a, b) => distanceSq(b.item, player) - distanceSq(a.item, player))
    .forEach((pin, order) => pin.setOrder(order));
}

function paintSpotted(): void {
  const target = spotTarget(pins.list);
  if (target === spotted) return;
  spotted?.setSpotted(false);
  target?.setSpotted(true);
  spotted = target;
}

/** The pin of the place at this position; undefined while the pin isn't shown. */
export const shownPinAt = ({ lon, lat }: GeoPoint): Pin | undefined =>
  pins.list.find(
    ({ shown, item }) => shown && Math.abs(item.lon - lon) <= SAME_PLACE && Math.abs(item.lat - lat) <= SAME_PLACE,
  );

/** Whether the pin of a place that players can win is shown within so many pixels of a point. */
export const hasPinNear = (at: PixelPoint, pixels: number): boolean =>
  pins.list.some(
    ({ shown, item, home }) => shown && !sajatHely(item) && Math.hypot(home.x - at.x, home.y - at.y) < pixels,
  );
