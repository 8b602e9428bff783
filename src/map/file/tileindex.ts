import type { ZoomInterval } from './header';
import { Reader } from './reader';
import type { RangeSource } from './types';

/** Where a base tile lies, on the map and in the file. */
export interface TilePlace {
  x: number;
  y: number;
  /** The index says that the tile is all water. */
  water: boolean;
  start: number;
  end: number;
}

const POW2_39 = 2 ** 39;
const ENTRY_BYTES = 5;

// A read costs much the same whatever its size: the index is read in blocks, and tiles that lie close are read at once.
const BLOCK_ENTRIES = 8192;
const GAP_READ_OVER = 2 ** 18;
const READ_AT_ONCE = 2 ** 23;

/** Finds and fetches the bytes of base tiles. */
export class TileIndex {
  private readonly source: RangeSource;
  private readonly blocks = new Map<number, Uint8Array>();

  constructor(source: RangeSource) {
    this.source = source;
  }

  /** A tile ends where the next entry begins. One that begins there too, or beyond its sub-file, is empty. */
  locate(zi: ZoomInterval, x: number, y: number): TilePlace {
    const index = (y - zi.minTileY) * zi.cols + (x - zi.minTileX);
    const entry = this.readEntry(zi, index);
    const next = index + 1 < zi.cols * zi.rows ? this.readEntry(zi, index + 1) % POW2_39 : Infinity;
    const end = Math.min(next, zi.subFileSize);
    return {
      x,
      y,
      water: entry >= POW2_39,
      start: zi.subFileStart + Math.min(entry % POW2_39, end),
      end: zi.subFileStart + end,
    };
  }

  /** The bytes of one tile, never more than there are, whatever a damaged index says. */
  read({ start, end }: Pick<TilePlace, 'start' | 'end'>): Uint8Array {
    const length = Math.min(end, this.source.size) - start;
    return length > 0 ? this.source.readSync(start, length) : new Uint8Array();
  }

  /**
   * Each place with its bytes, in few reads; without them when the source refused to read so much together. Be done
   * with the bytes before taking the next place: the source may use its buffer again.
   */
  *readTogether(places: TilePlace[]): Generator<[TilePlace, Uint8Array | undefined]> {
    for (let from = 0, to; from < places.length; from = to) {
      const group = places.slice(from, (to = endOfGroup(places, from)));
      const start = group[0]?.start ?? 0;
      const bytes = this.tryRead(start, group.at(-1)?.end ?? 0);
      for (const place of group) yield [place, bytes?.subarray(place.start - start, place.end - start)];
    }
  }

  private tryRead(start: number, end: number): Uint8Array | undefined {
    try {
      return this.read({ start, end });
    } catch {
      return undefined;
    }
  }

  private readEntry(zi: ZoomInterval, index: number): number {
    const inBlock = index % BLOCK_ENTRIES;
    const first = index - inBlock;
    const start = zi.subFileStart + zi.indexSigLen + first * ENTRY_BYTES;
    let block = this.blocks.get(start);
    if (!block) {
      const entries = Math.min(BLOCK_ENTRIES, zi.cols * zi.rows - first);
      block = this.read({ start, end: start + entries * ENTRY_BYTES }).slice();
      this.blocks.set(start, block);
    }
    return new Reader(block, inBlock * ENTRY_BYTES).u40();
  }
}

/** How far the tiles from `from` on follow each other closely enough to be read together. */
function endOfGroup(places: TilePlace[], from: number): number {
  const start = places[from]?.start ?? 0;
  let end = places[from]?.end ?? 0;
  let to = from + 1;
  for (let place = places[to]; place; place = places[++to]) {
    if (place.start < end || place.start > end + GAP_READ_OVER || place.end > start + READ_AT_ONCE) break;
    end = place.end;
  }
  return to;
}
