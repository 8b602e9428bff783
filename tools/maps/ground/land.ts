import { rng, hash } from '../../../src/foundation/rng';
import type { FeatureTags } from '../country';
import { cutNeeded, cutStraight, cutThrough, split, type Grain } from './division';
import { Network, otherEnd, type Parcel } from './network';
import {
  areaOf,
  between,
  corridor,
  curve,
  dot,
  heartOf,
  isInside,
  left,
  minus,
  nearestOn,
  plus,
  sides,
  times,
  unit,
  type Point,
} from './plane';
import { layStreet, meetCorners } from './streets';
import { WAYS, type Way, type WayName } from './ways';

export interface Drawing {
  tags: FeatureTags;
  name?: string;
  ref?: string;
  layer?: number;
}

export interface Spot extends Drawing {
  at: Point;
}

export interface Shape extends Drawing {
  rings: (readonly Point[])[];
  area: boolean;
}

/** The side of a block along one street, with the block on its left. */
export interface Front {
  line: Point[];
  way: Way;
}

export interface Block {
  outline: readonly Point[];
  fronts: Front[];
  /** Corners where other ways reach the block. */
  gates: Point[];
  middle: Point;
  area: number;
}

/** How a part of the country is divided, and what stands on its blocks. */
export interface Quarter {
  grain: Grain;
  /** The kind of street that halves a piece of land of this many square metres. */
  street: (area: number) => WayName;
  fill: (block: Block, land: Land) => void;
}

/** A block that is kept whole for one use. */
export interface Site {
  at: Point;
  /** The wanted area in square metres; the block's own is about as large. */
  area: number;
  fill: (block: Block, land: Land) => void;
}

/** The share of small streets that were never opened, which leaves dead ends and deep yards. */
const LEFT_OUT = 0.1;
/** Square metres of land below which the street that halves it counts as small. */
const SMALL = 60_000;

/** A country while its map is being made. */
export class Land {
  readonly network = new Network<Way>();
  readonly random: () => number;
  readonly shapes: Shape[] = [];
  readonly spots: Spot[] = [];
  readonly sites: Site[] = [];
  readonly #gaps: ((place: Point) => boolean)[] = [];
  /** Just inside the street doors of houses, where shops and offices can open. */
  readonly doors: Point[] = [];

  constructor(
    seed: string,
    private readonly quarterAt: (place: Point) => Quarter,
  ) {
    this.random = rng(hash(seed));
  }

  /** Reserves a strip that ways cross on bridges: a river between its dykes, or a motorway between its fences. */
  gap(line: readonly Point[], half: number): void {
    this.#gaps.push(corridor(line, half - 2));
  }

  isGap(place: Point): boolean {
    return this.#gaps.some((isWithin) => isWithin(place));
  }

  way(line: readonly Point[], kind: WayName, name?: string, ref?: string): void {
    this.network.lay(line, { kind, ...(name && { name }), ...(ref && { ref }) });
  }

  area(outline: readonly Point[], tags: FeatureTags, name?: string, holes: (readonly Point[])[] = []): void {
    this.shapes.push({ rings: [outline, ...holes], tags, area: true, ...(name && { name }) });
  }

  line(points: readonly Point[], tags: FeatureTags, name?: string, layer?: number): void {
    this.shapes.push({ rings: [points], tags, area: false, ...(name && { name }), ...(layer && { layer }) });
  }

  spot(place: Point, tags: FeatureTags, name?: string): void {
    this.spots.push({ at: place, tags, ...(name && { name }) });
  }

  /** A trail from the nearest way to a place off the roads. */
  trail(place: Point, kind: WayName = 'path'): void {
    const edge = this.network.nearestEdge(
      place,
      800,
      ({ line }) => line.kind.kind !== 'hedge' && WAYS[line.kind.kind].joins,
    );
    if (!edge) return;
    const from = nearestOn(...edge.ends, place);
    const aside = times(left(minus(place, from)), (this.random() - 0.5) * 0.3);
    this.way(curve([from, plus(between(from, place, 0.5), aside), place], 25), kind);
  }

  /** Spots on the pavement at the T-junctions of streets with houses. */
  corners(): Point[] {
    const nodes = new Set(
      this.network.lines.filter(({ kind }) => WAYS[kind.kind].hasHouses).flatMap((line) => line.nodes),
    );
    return [...nodes]
      .filter((node) => node.edges.length === 3 && node.edges.every(({ line }) => WAYS[line.kind.kind].hasHouses))
      .map((node) => {
        const rays = node.edges.map((edge) => unit(minus(otherEnd(edge, node), node)));
        // There is most room opposite the street that ends at the junction.
        return minus(node, times(unit(rays.reduce(plus)), 6));
      });
  }

  /** Lays the small streets between the great ones, then fills every block. */
  settle(): void {
    for (const { outline } of this.network.parcels()) this.#divide(outline);
    const unused = new Set(this.sites);
    for (const parcel of this.network.parcels()) {
      const block = blockOf(parcel);
      if (this.isGap(block.middle)) continue;
      const site = this.#siteIn(block.outline);
      if (site) unused.delete(site);
      const { fill } = site ?? this.quarterAt(block.middle);
      fill(block, this);
    }
    for (const { at } of unused) throw new Error(`No block holds the site at ${at.x}, ${at.y}`);
  }

  #siteIn(outline: readonly Point[]): Site | undefined {
    return this.sites.find((site) => isInside(outline, site.at));
  }

  /** Halves the land until it is as small as its quarter requires; the halves may belong to other quarters. */
  #divide(outline: readonly Point[]): void {
    const heart = heartOf(outline);
    if (this.isGap(heart)) return;
    const quarter = this.quarterAt(heart);
    const area = areaOf(outline);
    const site = this.#siteIn(outline);
    if (site && area < site.area * 1.5) return;
    const grain = site ? coarse(site.area) : quarter.grain;
    const cut = cutNeeded(outline, grain);
    if (!cut) return;
    for (let tries = 0; tries < 6; tries++) {
      const path = tries < 3 ? cutThrough(outline, cut, grain, this.random) : cutStraight(outline, cut, this.random);
      const street = path && meetCorners(this.network, outline, path);
      const halves = street && split(outline, street);
      if (!halves) continue;
      this.#pave(street, area);
      for (const half of halves) this.#divide(half);
      return;
    }
  }

  /** Lays a street along the path; its kind follows the quarters, so it becomes a track where it leaves the houses. */
  #pave(path: Point[], area: number): void {
    const isLeftOut = area < SMALL && this.random() < LEFT_OUT;
    let piece: Point[] = [];
    let kind: WayName | undefined;
    for (const [from, to] of sides(path)) {
      const here = isLeftOut ? 'hedge' : this.quarterAt(between(from, to, 0.5)).street(area);
      if (here !== kind && kind && piece.length) {
        layStreet(this.network, piece, kind);
        piece = [];
      }
      kind = here;
      if (!piece.length) piece.push(from);
      piece.push(to);
    }
    if (kind) layStreet(this.network, piece, kind);
  }
}

const coarse = (area: number): Grain => ({ depth: Math.sqrt(area) / 1.6, length: Math.sqrt(area) / 1.4, freedom: 0.5 });

const STRAIGHT = 0.8;

function blockOf({ outline, borders }: Parcel<Way>): Block {
  const fronts: Front[] = [];
  let last: Way | undefined;
  for (const [i, [from, to]] of sides(outline, true).entries()) {
    const way = borders[i]?.kind;
    const line = fronts.at(-1)?.line;
    const before = line?.at(-2);
    const goesOn = before && dot(unit(minus(from, before)), unit(minus(to, from))) > STRAIGHT;
    if (way && way === last && line && goesOn) line.push(to);
    else if (way && WAYS[way.kind].hasHouses) fronts.push({ line: [from, to], way });
    last = way && WAYS[way.kind].hasHouses ? way : undefined;
  }
  const gates = outline.filter((node) => node.edges.length > 2);
  return { outline, fronts, gates, middle: heartOf(outline), area: areaOf(outline) };
}
