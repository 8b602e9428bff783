import { CONFIG } from '../../foundation/config/config';
import { dayRecord, today } from '../../foundation/day';
import { active } from '../../game/missions/mission';
import { tourCfg, tourOnBoard } from '../../game/missions/settings';
import { tour } from '../../game/missions/tours';
import { Listeners } from '../../game/player/listeners';
import { flatDistance, type GeoPoint } from '../../map/earth/geo';
import type { WalkRoute, WalkStart } from '../../map/walks/types';
import type { WalkResult } from '../../map/worker/messages';
import { mapClient } from '../../maps/openmaps';
import { poiItems, sajatHely } from '../../places/list/list';

/** A start near the player, and the routes found from there, by length. */
export interface TourOffer {
  start: WalkStart;
  routes: WalkResult['routes'];
  day: string;
  /** Where the player was when the routes were planned. */
  from: GeoPoint;
  /** The length whose route the player looks at. */
  chosen?: number | undefined;
}

/** The planner gets the places within this many metres of the player: a tour may end that far away. */
const AVOID_WITHIN = 1500;

/** The start offered last. After a restart the boot stands there again, if the player is still near. */
const shownBoot = dayRecord<GeoPoint>({
  name: 'tourBoot',
  read: ({ lon, lat }) => ({ lon: Number(lon), lat: Number(lat) }),
});

let offer: TourOffer | undefined;
let askedAt = -Infinity;

const listeners = new Listeners<[]>();

/** Calls the listener at every change of the offer. */
export const onOffer = (listener: () => void) => listeners.add(listener);

export const turaAjanlat = (): TourOffer | undefined => offer;

export const chosenRoute = (): WalkRoute | null => (offer?.chosen ? (offer.routes[offer.chosen] ?? null) : null);

/** Whether the player needs a boot: where tours belong to notice boards, only with a board's mission. */
export const turaCsizmaKell = (): boolean => !tourOnBoard() || active()?.kind === 'tour';

/** Milliseconds since a boot was last asked for. */
export const sinceAsked = (): number => Date.now() - askedAt;

function setOffer(next: TourOffer | undefined): void {
  if (next === offer) return;
  offer = next;
  listeners.tell();
}

export const dropOffer = (): void => setOffer(undefined);

/** Drops the offer and forgets its start, so that the next boot may stand elsewhere, even after a restart. */
export function forgetBoot(): void {
  shownBoot.clear();
  dropOffer();
}

/** Chooses the length whose route is drawn as a preview, or none. */
export function chooseLength(chosen?: number): void {
  if (offer && offer.chosen !== chosen) setOffer({ ...offer, chosen });
}

/** The places that can be won: a boot or a finish keeps clear of them. */
const claimable = () => poiItems().filter((place) => !sajatHely(place));

/** Whether a place that can be won has turned up beside the start: some tiles load only after the first plan. */
export const isCrowded = (start: GeoPoint): boolean =>
  claimable().some((place) => flatDistance(start, place) < tourCfg().clearMeters);

const askPlanner = (at: GeoPoint, start?: GeoPoint): Promise<WalkResult> =>
  mapClient.walk(at.lon, at.lat, {
    lengths: tourCfg().lengths,
    day: today(),
    maxMeters: CONFIG.missions.tour.startMaxMeters,
    minMeters: CONFIG.missions.tour.startMinMeters,
    avoid: claimable()
      .filter((place) => flatDistance(at, place) <= AVOID_WITHIN)
      .map(({ lon, lat }) => [lon, lat]),
    // The planner's distances differ slightly from those here.
    avoidMeters: tourCfg().clearMeters + 1,
    ...(start && { start }),
  });

/** The boot of an earlier run, where the player is still near it. */
function bootBefore(at: GeoPoint): GeoPoint | undefined {
  const boot = shownBoot.get();
  return !offer && flatDistance(at, boot) <= tourCfg().keepMeters ? boot : undefined;
}

async function plan(at: GeoPoint, before: GeoPoint | undefined): Promise<boolean> {
  let found = await askPlanner(at, before);
  // Another map may be open by now.
  if (before && !found.start) found = await askPlanner(at);
  const { start, routes } = found;
  if (tour()) return false;
  if (!start) {
    forgetBoot();
    return false;
  }
  const { lon, lat } = start;
  const isSame = offer?.start.lon === lon && offer.start.lat === lat;
  shownBoot.set({ lon, lat });
  setOffer({ start, routes, day: today(), from: at, chosen: isSame ? offer?.chosen : undefined });
  return true;
}

let search: Promise<boolean> | undefined;

export const isSearching = (): boolean => search !== undefined;

/** Looks for the start nearest to a position. False if there is none. `anew` ignores the boot of an earlier run. */
export function findBoot(at: GeoPoint, anew = false): Promise<boolean> {
  askedAt = Date.now();
  search ??= plan(at, anew ? undefined : bootBefore(at))
    // No map is open yet.
    .catch(() => false)
    .finally(() => (search = undefined));
  return search;
}
