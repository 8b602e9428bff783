import { receive } from '../../foundation/receive';
import { segmentDistanceSq } from './geo';

export type Box = [minLon: number, minLat: number, maxLon: number, maxLat: number];

export interface CountryBorders {
  /** The country's bounding box. If the country crosses the 180th meridian, the box spans nearly all longitudes. */
  b: Box;
  /** Border rings, closed: islands and holes alike. */
  r: string[];
}

export interface BordersFile {
  /** The day on which the file was made. */
  generated: string;
  source: string;
  /** Decimals of every coordinate; 2 when absent. */
  precision?: number;
  /** By lower-case ISO 3166-1 alpha-2 code. */
  countries: Record<string, CountryBorders>;
}

/** Coordinates in degrees, in one flat list: lon, lat, lon, lat, … */
type Ring = number[];

/** The base64url alphabet, in which rings are written. */
export const DIGITS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_';

/**
 * Reads a ring, which is stored as steps from point to point. Each number is split into groups of 5 bits, the lowest
 * first, and has its sign in bit 0.
 */
function decode(text: string, scale: number): Ring {
  const ring: Ring = [];
  let value = 0;
  let shift = 0;
  for (let i = 0; i < text.length; i++) {
    const digit = DIGITS.indexOf(text.charAt(i));
    value |= (digit & 31) << shift;
    shift += 5;
    if (digit & 32) continue;
    const step = value & 1 ? -(value + 1) / 2 : value / 2;
    ring.push((ring[ring.length - 2] ?? 0) + step);
    value = shift = 0;
  }
  return ring.map((units) => units / scale);
}

const isWithin = (box: Box, lon: number, lat: number, margin = 0): boolean =>
  lon >= box[0] - margin && lon <= box[2] + margin && lat >= box[1] - margin && lat <= box[3] + margin;

type VisitEdge = (x1: number, y1: number, x2: number, y2: number) => void;

function eachEdge(rings: Ring[], visit: VisitEdge): void {
  for (const ring of rings) {
    // Closed rings: the last point is the first.
    let x1 = ring[0] ?? 0;
    let y1 = ring[1] ?? 0;
    for (let i = 2; i < ring.length; i += 2) {
      const x2 = ring[i] ?? 0;
      const y2 = ring[i + 1] ?? 0;
      visit(x1, y1, x2, y2);
      x1 = x2;
      y1 = y2;
    }
  }
}

/** Applies the even-odd rule to all rings together, so that islands and holes needn't be told apart. */
function isInside(rings: Ring[], lon: number, lat: number): boolean {
  let inside = false;
  eachEdge(rings, (x1, y1, x2, y2) => {
    if (y1 > lat !== y2 > lat && lon < x2 + ((x1 - x2) * (lat - y2)) / (y1 - y2)) inside = !inside;
  });
  return inside;
}

/** The distance from a point to the nearest border, in degrees of latitude. */
function borderDistance(rings: Ring[], lon: number, lat: number): number {
  const kx = Math.cos((lat * Math.PI) / 180);
  let nearest = Infinity;
  eachEdge(rings, (x1, y1, x2, y2) => {
    nearest = Math.min(nearest, segmentDistanceSq((lon - x1) * kx, lat - y1, (x2 - x1) * kx, y2 - y1));
  });
  // On a common border, rounding must not make one of the two countries seem nearer.
  return nearest < 1e-8 ? 0 : Math.sqrt(nearest);
}

/** Finds the country of a position offline. */
export class Countries {
  private readonly scale: number;
  private readonly cache = new Map<string, Ring[]>();

  constructor(readonly data: BordersFile) {
    this.scale = 10 ** (data.precision ?? 2);
  }

  /** Rejects when the file can't be loaded. */
  static async load(url: string): Promise<Countries> {
    const answer = await receive(url);
    if (!answer.ok) throw new Error(`${url}: HTTP ${answer.status}`);
    return new Countries((await answer.json()) as BordersFile);
  }

  /** The country that holds a point, else the nearest within `maxDeg`, since coasts and rivers are drawn coarsely. */
  codeAt(lon: number, lat: number, maxDeg = 0.3): string | null {
    const near: string[] = [];
    for (const [code, { b }] of Object.entries(this.data.countries)) {
      if (!isWithin(b, lon, lat, maxDeg)) continue;
      if (isWithin(b, lon, lat) && isInside(this.rings(code), lon, lat)) return code;
      near.push(code);
    }
    let best: string | null = null;
    let reach = maxDeg;
    for (const code of near) {
      const distance = borderDistance(this.rings(code), lon, lat);
      if (distance < reach) [best, reach] = [code, distance];
    }
    return best;
  }

  /** Every country that reaches within `maxDeg` of a point, measured in degrees of latitude. */
  codesNear(lon: number, lat: number, maxDeg: number): string[] {
    const margin = maxDeg / Math.cos((lat * Math.PI) / 180);
    return Object.entries(this.data.countries)
      .filter(([code, { b }]) => {
        if (!isWithin(b, lon, lat, margin)) return false;
        const rings = this.rings(code);
        return isInside(rings, lon, lat) || borderDistance(rings, lon, lat) <= maxDeg;
      })
      .map(([code]) => code);
  }

  bboxOf(code: string): Box | null {
    const borders = this.borders(code);
    return borders ? [...borders.b] : null;
  }

  has(code: string): boolean {
    return this.borders(code) !== undefined;
  }

  private borders(code: string): CountryBorders | undefined {
    const { countries } = this.data;
    const key = code.toLowerCase();
    return Object.hasOwn(countries, key) ? countries[key] : undefined;
  }

  /** Decodes a country's rings when they are first needed: a look-up needs only a few countries. */
  private rings(code: string): Ring[] {
    let rings = this.cache.get(code);
    if (!rings) {
      rings = (this.borders(code)?.r ?? []).map((text) => decode(text, this.scale));
      this.cache.set(code, rings);
    }
    return rings;
  }
}
