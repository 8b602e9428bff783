import type { ZoomInterval } from './header';
import { Reader } from './reader';
import type { RangeSource } from './types';

/** Where a base tile lies, on the map and in the file. */
export interface TileRange {
  x: number;
  y: number;
  /** The index says that the tile is all water. */
  water: boolean;
  start: number;
  end: number;
}

/** The highest bit of an index entry marks the tile as water. The other bits tell where it begins in its sub-file. */
const POW2_39 = 2 ** 39;
const ENTRY_BYTES = 5;

// A small read takes nearly as long as a large one. So the index is read in blocks, and tiles that lie close together
// are read at once.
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

  /**
   * Finds a tile, which ends where the next one in the index begins. A tile without bytes begins at the same place as
   * the next, or beyond its sub-file.
   */
  locate(zi: ZoomInterval, x: number, y: number): TileRange {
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

  /** The bytes of one tile; fewer if a damaged index points beyond the end of the file. */
  read({ start, end }: Pick<TileRange, 'start' | 'end'>): Uint8Array {
    const length = Math.min(end, this.source.size) - start;
    return length > 0 ? this.source.readSync(start, length) : new Uint8Array();
  }

  /**
   * Yields each range with its bytes, in few reads. The bytes are missing if the source couldn't read so much at once.
   * Use them before taking the next range: the source may reuse its buffer.
   */
  *readTogether(ranges: TileRange[]): Generator<[TileRange, Uint8Array | undefined]> {
    for (let from = 0, to; from < ranges.length; from = to) {
      const group = ranges.slice(from, (to = endOfGroup(ranges, from)));
      const start = group[0]?.start ?? 0;
      const bytes = this.tryRead(start, group.at(-1)?.end ?? 0);
      for (const range of group) yield [range, bytes?.subarray(range.start - start, range.end - start)];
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

/** The end of the group that begins at `from`: its tiles lie close enough together to be read at once. */
function endOfGroup(ranges: TileRange[], from: number): number {
  const start = ranges[from]?.start ?? 0;
  let end = ranges[from]?.end ?? 0;
  let to = from + 1;
  for (let range = ranges[to]; range; range = ranges[++to]) {
    if (range.start < end || range.start > end + GAP_READ_OVER || range.end > start + READ_AT_ONCE) break;
    end = range.end;
  }
  return to;
}
