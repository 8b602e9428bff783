import type { LonLat } from '../../../src/map/file/types';
import type { Country, FeatureTags } from '../country';
import { box } from '../ground/division';
import { Land, type Quarter, type Site } from '../ground/land';
import { at, curve, distance, distanceTo, isInside, type Point } from '../ground/plane';
import { toCountry } from '../ground/survey';
import type { WayName } from '../ground/ways';
import { QUARTERS } from './quarters';
import { nameStreets, ribbon, layRoad, type Settlement } from './settlements';
import { openTrades, type Trade } from './trades';

export interface Road {
  kind: WayName;
  ref?: string;
  /** The road's name inside the town. */
  street: string;
  course: Point[];
}

export interface Village {
  name: string;
  place: Settlement['place'];
  /** The road along which the village has grown. `length` and `depth` are how far it reaches along and beside it. */
  on: string;
  at: Point;
  length: number;
  depth: number;
}

/** What makes one invented country: a town in its middle and the land around it, in metres. */
export interface Plan {
  code: string;
  language: string;
  start: LonLat;
  reach: { east: number; north: number };
  town: { name: string; edge: Point[]; quarters: [keyof typeof QUARTERS, Point][] };
  roads: Record<string, Road>;
  villages: Village[];
  mainStreet: string;
  streetName: (number: number, kind: WayName) => string;
  /** How the land away from the houses is divided and used. */
  countryside: (place: Point, isNearHouses: boolean) => Quarter;
  isSea?: (place: Point) => boolean;
  /** Where nothing is divided or built: the sea and its shore. */
  isUntouched?: (place: Point) => boolean;
  /** Draws the things that streets have to go around, such as coasts and railways, and the country's own ways. */
  terrain: (land: Land, settlements: Settlement[]) => void;
  sites: (villages: Settlement[]) => Site[];
  sights: [place: Point, tags: FeatureTags, name: string][];
  trades: Trade[];
  /** What stands at street corners, such as monuments and bus stops. */
  monuments: Trade[];
}

/** Metres from the last houses to the open fields. */
const OUTSKIRTS = 260;
const MIDDLE = at(0, 0);

const UNTOUCHED: Quarter = {
  grain: { depth: Infinity, length: Infinity, freedom: 0 },
  street: () => 'hedge',
  fill: () => {},
};

export function build(plan: Plan): Country {
  const townEdge = curve(plan.town.edge, 60, true);
  const quarterAt = (place: Point): Quarter => {
    if (plan.isUntouched?.(place)) return UNTOUCHED;
    if (isInside(townEdge, place)) {
      const nearest = plan.town.quarters.reduce((a, b) => (distance(a[1], place) < distance(b[1], place) ? a : b));
      return QUARTERS[nearest[0]];
    }
    if (villages.some(({ outline }) => isInside(outline, place))) return QUARTERS.village;
    const isNear = ({ at, outline }: Settlement) =>
      distance(at, place) < 2400 && distanceTo(outline, place, true) < OUTSKIRTS;
    return plan.countryside(place, settlements.some(isNear));
  };

  const land = new Land(plan.town.name, quarterAt);
  const villages = plan.villages.map(({ on, length, depth, ...village }): Settlement => {
    return { ...village, outline: ribbon(plan.roads[on]?.course ?? [], village.at, length, depth, land.random) };
  });
  const settlements: Settlement[] = [
    { name: plan.town.name, place: 'town', at: MIDDLE, outline: townEdge },
    ...villages,
  ];

  const { east, north } = plan.reach;
  const frame = box(-east, -north, east, north);
  land.way([...frame, ...frame.slice(0, 1)], 'border');
  plan.terrain(land, settlements);
  for (const { kind, ref, street, course } of Object.values(plan.roads)) {
    const names = { town: street, village: plan.mainStreet, suburb: plan.mainStreet, hamlet: undefined };
    layRoad(land, curve(course, 45), settlements, (here) => ({ kind, ref, name: here && names[here.place] }));
  }
  land.sites.push(...plan.sites(villages));
  land.settle();

  for (const [place, tags, name] of plan.sights) {
    land.trail(place);
    land.spot(place, tags, name);
  }
  nameAll(land, settlements, plan);
  openTrades(land, land.doors, plan.trades);
  openTrades(land, land.corners(), plan.monuments);
  return toCountry(land, plan);
}

/**
 * Names the settlements and the streets in them. In one settlement, no two streets of the same kind share a name; each
 * settlement starts elsewhere in the list.
 */
function nameAll(land: Land, settlements: Settlement[], { streetName }: Plan): void {
  const named = new Map<string, number>();
  nameStreets(land, (place, kind) => {
    const home = settlements.findIndex(({ outline }) => isInside(outline, place));
    if (home < 0) return undefined;
    const count = named.get(`${home} ${kind}`) ?? 0;
    named.set(`${home} ${kind}`, count + 1);
    return streetName(home * 47 + count, kind);
  });
  for (const { name, place, at: middle } of settlements) land.spot(middle, { place }, name);
}
