/*
 * Sorts the features of a map by the tiles of one zoom. The constructor turns the bounds into a
 * block of empty tiles; `tileOf` then finds the tile of a point, and `touchedBy` yields those that
 * a way really touches, not just those in its bounding box. Neither stores anything: adding the
 * feature to the tile's lists is left to the caller.
 */
import { csempeBBox, lat2tileY, lon2tileX } from '../../../src/map/file/tilemath';
import type { GeoBBox, LonLat } from '../../../src/map/file/types';
import type { PointFeature, WayFeature } from '../country';

/** One square of the map with every feature that lies in it; ways aren't cut at its edges. */
export interface Tile {
  box: GeoBBox;
  points: PointFeature[];
  ways: WayFeature[];
}

/** The squares of one zoom that cover the map, row by row from its north-west. */
export class TileGrid {
  readonly tiles: Tile[] = [];
  readonly #west: number;
  readonly #north: number;
  readonly #columns: number;
  readonly #rows: number;

  constructor(
    bounds: GeoBBox,
    private readonly zoom: number,
  ) {
    this.#west = lon2tileX(bounds.minLon, zoom);
    this.#north = lat2tileY(bounds.maxLat, zoom);
    // Both end columns count, hence the 1: tiles 5 to 7 make three columns.
    this.#columns = lon2tileX(bounds.maxLon, zoom) - this.#west + 1;
    this.#rows = lat2tileY(bounds.minLat, zoom) - this.#north + 1;
    for (let row = 0; row < this.#rows; row++) {
      for (let column = 0; column < this.#columns; column++) {
        this.tiles.push({ box: csempeBBox(this.#west + column, this.#north + row, zoom), points: [], ways: [] });
      }
    }
  }

  tileOf([lon, lat]: LonLat): Tile | undefined {
    return this.#tile(lon2tileX(lon, this.zoom) - this.#west, lat2tileY(lat, this.zoom) - this.#north);
  }

  *touchedBy(way: WayFeature): Iterable<Tile> {
    const span = boxOf(way.rings.flat());
    const [left, right] = [span.minLon, span.maxLon].map((lon) => lon2tileX(lon, this.zoom) - this.#west);
    const [top, bottom] = [span.maxLat, span.minLat].map((lat) => lat2tileY(lat, this.zoom) - this.#north);
    for (let row = top ?? 0; row <= (bottom ?? 0); row++) {
      for (let column = left ?? 0; column <= (right ?? 0); column++) {
        const tile = this.#tile(column, row);
        // A way whose box fits in one tile needs no closer test. A long diagonal does, as its box
        // also spans tiles it never meets.
        if (tile && ((left === right && top === bottom) || touches(way, tile.box))) yield tile;
      }
    }
  }

  #tile(column: number, row: number): Tile | undefined {
    // The column must be checked by itself: with four columns, column -1 of row 1 would give index
    // 3, the last tile of row 0.
    const inside = column >= 0 && column < this.#columns && row >= 0 && row < this.#rows;
    return inside ? this.tiles[row * this.#columns + column] : undefined;
  }
}

export function boxOf(places: LonLat[]): GeoBBox {
  const box: GeoBBox = { minLon: Infinity, maxLon: -Infinity, minLat: Infinity, maxLat: -Infinity };
  for (const [lon, lat] of places) {
    box.minLon = Math.min(box.minLon, lon);
    box.maxLon = Math.max(box.maxLon, lon);
    box.minLat = Math.min(box.minLat, lat);
    box.maxLat = Math.max(box.maxLat, lat);
  }
  return box;
}

/** Whether a line runs through the box, or an area covers it. */
function touches({ rings, area }: WayFeature, box: GeoBBox): boolean {
  const crosses = rings.some((ring) => ring.some((place, i) => i > 0 && crossesBox(ring[i - 1] ?? place, place, box)));
  // If no edge crosses the box, it lies wholly inside or outside the area, so one corner decides.
  return crosses || (area && covers(rings, [box.minLon, box.minLat]));
}

/**
 * Narrows the share of the segment that lies inside, side by side. From (0, 0) to (4, 2), a box
 * from (1, 0) to (3, 2) is entered at 0.25 and left at 0.75. Touching an edge counts.
 */
function crossesBox(from: LonLat, to: LonLat, box: GeoBBox): boolean {
  const [dLon, dLat] = [to[0] - from[0], to[1] - from[1]];
  let [enters, leaves] = [0, 1];
  const sides = [
    [-dLon, from[0] - box.minLon],
    [dLon, box.maxLon - from[0]],
    [-dLat, from[1] - box.minLat],
    [dLat, box.maxLat - from[1]],
  ] as const;
  for (const [speed, room] of sides) {
    if (speed === 0 && room < 0) return false;
    if (speed < 0) enters = Math.max(enters, room / speed);
    if (speed > 0) leaves = Math.min(leaves, room / speed);
  }
  return enters <= leaves;
}

function covers(rings: LonLat[][], [lon, lat]: LonLat): boolean {
  let inside = false;
  for (const ring of rings) {
    for (const [i, [toLon, toLat]] of ring.entries()) {
      // The first place has no predecessor and is compared with itself, which the next line skips.
      // A ring must therefore end with its first place.
      const [fromLon, fromLat] = ring[i - 1] ?? [toLon, toLat];
      // Also skips level edges, so the division below is never by zero.
      if (fromLat > lat === toLat > lat) continue;
      if (lon < fromLon + ((lat - fromLat) / (toLat - fromLat)) * (toLon - fromLon)) inside = !inside;
    }
  }
  return inside;
}
