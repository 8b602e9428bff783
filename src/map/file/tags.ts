import type { TagPair } from './header';
import type { Reader } from './reader';
import type { Tags } from './types';

type ReadValue = (r: Reader, key: string) => string;

/**
 * Readers for values that are stored in the record itself, by the placeholder that stands for the value in the tag
 * table.
 */
const STORED = new Map<string, ReadValue>([
  ['%b', (r) => String(r.s8())],
  ['%h', (r) => String(r.s16())],
  ['%i', (r, key) => (key.includes(':colour') ? `#${r.u32().toString(16)}` : String(r.s32()))],
  ['%f', (r) => String(r.f32())],
  ['%s', (r) => r.utf8()],
]);

/** A list of tag ids, decoded. */
interface TagList {
  ids: number[];
  tags: Tags;
  /**
   * The values that follow the ids in each record, in this order. Those that are `replaced` by a later tag with the
   * same key are read, but not used.
   */
  stored: { key: string; read: ReadValue; replaced: boolean }[];
}

const SLOTS = 1024;

/** Decodes tags. Most records repeat a few lists of ids, so those lists are kept and their tags shared. */
export class TagTable {
  private readonly pairs: TagPair[];
  private readonly lists = Array<TagList | undefined>(SLOTS);
  private readonly ids: number[] = [];

  constructor(pairs: TagPair[]) {
    this.pairs = pairs;
  }

  /** The record's tags. They may belong to other records too: only read them. */
  read(r: Reader, count: number): Tags {
    const { ids } = this;
    let slot = count;
    for (let i = 0; i < count; i++) {
      const id = r.vbeU();
      ids[i] = id;
      slot = (Math.imul(slot, 31) + id) | 0;
    }
    slot &= SLOTS - 1;
    let list = this.lists[slot];
    if (!list || !this.matches(list.ids, count)) {
      list = this.listOf(ids.slice(0, count));
      this.lists[slot] = list;
    }
    if (list.stored.length === 0) return list.tags;

    const tags = { ...list.tags };
    for (const { key, read, replaced } of list.stored) {
      const value = read(r, key);
      if (!replaced) tags[key] = value;
    }
    return tags;
  }

  private matches(ids: number[], count: number): boolean {
    if (ids.length !== count) return false;
    for (let i = 0; i < count; i++) if (ids[i] !== this.ids[i]) return false;
    return true;
  }

  private listOf(ids: number[]): TagList {
    const tags: Tags = {};
    const stored: TagList['stored'] = [];
    for (const id of ids) {
      const pair = this.pairs[id];
      if (!pair) continue;
      const [key, value] = pair;
      for (const earlier of stored) earlier.replaced ||= earlier.key === key;
      const read = STORED.get(value);
      if (read) stored.push({ key, read, replaced: false });
      tags[key] = value;
    }
    return { ids, tags: stored.length ? tags : Object.freeze(tags), stored };
  }
}
