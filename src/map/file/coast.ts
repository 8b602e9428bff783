import { vagas } from './coastcut';
import { joinPieces, pointAt } from './coastjoin';
import { bennVan, orajarasi, vizbenPont } from './coastside';
import type { GeoBBox, LonLat } from './types';

export { vagd } from './coastcut';
export { oldal, orajarasi, vizbenPont } from './coastside';

/** The outer ring clockwise, then its islands counter-clockwise, all closed. */
export type SeaPolygon = LonLat[][];

/** A coastline across the rectangle, which it enters at `be` and leaves at `ki` (see `kerulet`). */
interface CoastChain {
  pts: LonLat[];
  be: number;
  ki: number;
}

/** With more chains than this, a rectangle is judged as if no coastline crossed it. */
const MOST_CHAINS = 10_001;

/**
 * The water of a rectangle, from coastlines with the land on their left. `partok` are all coastlines of the base tile
 * that holds the rectangle; `vizCsempe` tells whether the tile is water where no coastline decides. A coastline that
 * ends inside the rectangle cannot be closed with certainty and is left out.
 */
export function seaPolygons(R: GeoBBox, partok: LonLat[][], vizCsempe: boolean): SeaPolygon[] {
  const lines = partok.filter((line) => line.length > 1);
  if (!lines.length) return vizCsempe ? [[teglalap(R)]] : [];
  const { chains, rings } = szetvag(R, lines);
  if (chains.length && chains.length <= MOST_CHAINS) return lyukakkal(korbejar(R, chains), rings);
  return lyukakkal(waterAround(R, lines, rings, vizCsempe) ? [teglalap(R)] : [], rings);
}

/** Cuts the lines to the rectangle and joins pieces that meet inside it. */
function szetvag(R: GeoBBox, lines: LonLat[][]): { chains: CoastChain[]; rings: LonLat[][] } {
  const joined = joinPieces(lines.flatMap((line) => vagas(R, line)));
  return {
    chains: joined
      .filter((piece) => piece.eleje && piece.vege)
      .map(({ pts }) => ({ pts, be: kerulet(R, pointAt(pts, 0)), ki: kerulet(R, pointAt(pts, -1)) })),
    rings: joined.filter((piece) => piece.zart).map((piece) => piece.pts),
  };
}

/** Where on the rectangle's border a point lies: 0 to 4, clockwise from the top left corner, one for each side. */
function kerulet(R: GeoBBox, [lon, lat]: LonLat): number {
  const x = (lon - R.minLon) / (R.maxLon - R.minLon);
  const y = (R.maxLat - lat) / (R.maxLat - R.minLat);
  const distances = [R.maxLat - lat, R.maxLon - lon, lat - R.minLat, lon - R.minLon];
  const side = distances.indexOf(Math.min(...distances));
  const along = [x, y, 1 - x, 1 - y][side] ?? 0;
  return side + Math.min(0.999999999, along);
}

/**
 * Joins the chains into rings around the water. From each chain's end, a ring follows the border clockwise to the next
 * chain: the water lies to the right of both.
 */
function korbejar(R: GeoBBox, chains: CoastChain[]): LonLat[][] {
  const free = new Set(chains);
  const corners = teglalap(R);
  const rings: LonLat[][] = [];
  for (const first of chains) {
    if (!free.delete(first)) continue;
    const ring = [...first.pts];
    let current = first;
    for (;;) {
      const { chain, distance } = nextChain(chains, current, (c) => c === first || free.has(c));
      for (let corner = Math.floor(current.ki) + 1; corner - current.ki < distance; corner++) {
        ring.push(pointAt(corners, corner % 4));
      }
      if (chain === first) break;
      free.delete(chain);
      for (const point of chain.pts) ring.push(point);
      current = chain;
    }
    ring.push(pointAt(ring, 0));
    rings.push(ring);
  }
  return rings;
}

/** The first open chain on a clockwise walk along the border from the end of `from`. */
function nextChain(chains: CoastChain[], from: CoastChain, open: (chain: CoastChain) => boolean) {
  let chain = from;
  let distance = Infinity;
  for (const candidate of chains) {
    if (!open(candidate)) continue;
    let ahead = candidate.be - from.ki;
    if (ahead < 0) ahead += 4;
    // A chain that leaves where it entered meets its own start only after a full lap.
    if (ahead < 1e-12 && candidate === from) ahead = 4;
    if (ahead < distance) [chain, distance] = [candidate, ahead];
  }
  return { chain, distance };
}

/** Adds the islands to the outer rings around them. A lagoon on land becomes a polygon of its own. */
function lyukakkal(outer: LonLat[][], rings: LonLat[][]): SeaPolygon[] {
  const polygons: SeaPolygon[] = outer.map((ring) => [ring]);
  const around = (ring: LonLat[]) => polygons.find(([outline = []]) => bennVan(pointAt(ring, 0), outline));
  const lagoons = rings.filter(orajarasi);
  for (const ring of lagoons) if (!around(ring)) polygons.push([ring]);
  for (const ring of rings) if (!lagoons.includes(ring)) around(ring)?.push(ring);
  return polygons;
}

/**
 * Whether a rectangle that no coastline crosses is water outside its rings, judged by a corner that no ring encloses.
 */
function waterAround(R: GeoBBox, lines: LonLat[][], rings: LonLat[][], vizCsempe: boolean): boolean {
  const dx = (R.maxLon - R.minLon) * 1e-4;
  const dy = (R.maxLat - R.minLat) * 1e-4;
  const corners: LonLat[] = [
    [R.minLon + dx, R.minLat + dy],
    [R.maxLon - dx, R.minLat + dy],
    [R.maxLon - dx, R.maxLat - dy],
    [R.minLon + dx, R.maxLat - dy],
  ];
  const free = corners.find((corner) => !rings.some((ring) => bennVan(corner, ring)));
  return free !== undefined && (vizbenPont(free, lines, (R.minLat + R.maxLat) / 2) ?? vizCsempe);
}

/** The rectangle as a clockwise ring from its top left corner. */
function teglalap(R: GeoBBox): LonLat[] {
  return [
    [R.minLon, R.maxLat],
    [R.maxLon, R.maxLat],
    [R.maxLon, R.minLat],
    [R.minLon, R.minLat],
    [R.minLon, R.maxLat],
  ];
}
