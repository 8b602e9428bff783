import { MapFile } from '../file/mapsforge';
import { ALL_GROUPS, DETAIL, GRID } from '../tiles/tilebuild';
import {
  closeQuietly,
  isMissing,
  namesIn,
  openSync,
  removeFile,
  sourceFromHandle,
  storeRoot,
  type SyncHandle,
} from './filestore';
import type { DownloadResult, MapInfo, OpenedMaps, StorageStatus, StoredMap, TileWorkerProgress } from './messages';
import {
  codeFromMark,
  codeFromName,
  codeFromPart,
  fileNameFor,
  isPart,
  LEGACY_CODE,
  markNameFor,
  partNameFor,
} from './names';
import { messageOf } from './storagecheck';
import { swapIn } from './swap';
import { transfer } from './transfer';

export interface OpenMap {
  handle: SyncHandle;
  map: MapFile;
  info: MapInfo;
}

/** A file of this many bytes or fewer is a broken one. */
const NO_MAP_BYTES = 1024;

/** The country maps on the device. Its public operations are requests to the tile worker. */
export class MapStore {
  /** By country, in the order of opening. */
  readonly openMaps = new Map<string, OpenMap>();
  private readonly downloading = new Set<string>();
  private readonly replacing = new Set<string>();
  private readonly turns = new Map<string, Promise<unknown>>();
  private readonly send: (progress: TileWorkerProgress) => void;

  constructor(send: (progress: TileWorkerProgress) => void) {
    this.send = send;
  }

  async handleStatus(): Promise<StorageStatus> {
    const root = await storeRoot();
    await this.finishSwaps(root);
    await this.sweepParts(root);
    const maps = await this.storedMaps(root);
    for (const map of maps) {
      const open = this.openMaps.get(map.code);
      if (open) map.bbox = open.info.bbox;
    }
    const { quota = 0, usage = 0 } = await navigator.storage.estimate().catch((): StorageEstimate => ({}));
    return { maps, hasMap: maps.length > 0, quota, usage };
  }

  async handleOpen(): Promise<OpenedMaps> {
    const root = await storeRoot();
    await this.finishSwaps(root);
    const maps: MapInfo[] = [];
    const failed: OpenedMaps['failed'] = [];
    for (const { code } of await this.storedMaps(root)) {
      try {
        maps.push((await this.openMap(code)).info);
      } catch (error) {
        failed.push({ code, error: messageOf(error) });
      }
    }
    if (maps.length) return { maps, failed, groups: ALL_GROUPS, grid: GRID, detail: DETAIL };
    const codes = failed.map(({ code }) => code).join(', ');
    throw new Error(codes ? `egyik térkép sem nyitható meg: ${codes}` : 'nincs letöltött térkép');
  }

  /** The old map answers until the new one is complete, and stays when it doesn't get that far. */
  async handleDownload(id: number, url: string, country?: string): Promise<DownloadResult> {
    const code = country?.toLowerCase() || LEGACY_CODE;
    if (this.downloading.has(code)) throw new Error(`már töltődik: ${code}`);
    this.downloading.add(code);
    try {
      const root = await storeRoot();
      // A part file that waits to take its place may be the only whole map of this country.
      if ((await namesIn(root)).includes(markNameFor(code))) await this.finishSwap(root, code);
      await this.fetchPart(root, code, url, id);
      const { info } = await this.replace(root, code);
      return { code, size: info.size, info };
    } finally {
      this.downloading.delete(code);
    }
  }

  /** Every map is tried before a failure is reported. */
  async handleRemove(country?: string): Promise<true> {
    const root = await storeRoot();
    const names = country ? [] : await namesIn(root);
    const codes = country ? [country.toLowerCase()] : names.map((name) => codeFromName(name) || codeFromMark(name));
    const removals = [...new Set(codes)].filter(Boolean).map((code) =>
      this.inTurn(code, async () => {
        this.closeMap(code);
        await removeFile(root, markNameFor(code));
        await removeFile(root, fileNameFor(code));
      }),
    );
    for (const removal of await Promise.allSettled(removals)) {
      if (removal.status === 'rejected') throw removal.reason;
    }
    return true;
  }

  async storedMaps(root: FileSystemDirectoryHandle): Promise<StoredMap[]> {
    const maps: StoredMap[] = [];
    for await (const entry of root.values()) {
      const code = codeFromName(entry.name);
      if (!code || entry.kind !== 'file') continue;
      const open = this.openMaps.get(code);
      const size = open?.info.size ?? (await sizeOf(entry));
      if (open || size > NO_MAP_BYTES) maps.push({ code, size });
    }
    return maps.toSorted((a, b) => (a.code < b.code ? -1 : 1));
  }

  /** Reads the open maps, not before those that are just being replaced are there again. */
  async read<T>(work: (maps: ReadonlyMap<string, OpenMap>) => T): Promise<T> {
    for (const code of this.replacing) await this.turns.get(code)?.catch(() => undefined);
    return work(this.openMaps);
  }

  openMap(code: string): Promise<OpenMap> {
    return this.inTurn(code, () => this.opened(code));
  }

  private async opened(code: string): Promise<OpenMap> {
    const known = this.openMaps.get(code);
    if (known) return known;
    const handle = await openSync(await storeRoot(), fileNameFor(code));
    try {
      const map = new MapFile(sourceFromHandle(handle));
      const open = { handle, map, info: { code, size: map.source.size, ...map.info } };
      this.openMaps.set(code, open);
      return open;
    } catch (error) {
      closeQuietly(handle);
      throw error;
    }
  }

  private closeMap(code: string): void {
    const open = this.openMaps.get(code);
    if (open) closeQuietly(open.handle);
    this.openMaps.delete(code);
  }

  private async fetchPart(root: FileSystemDirectoryHandle, code: string, url: string, id: number): Promise<void> {
    const name = partNameFor(code);
    const file = await openSync(root, name, { create: true });
    try {
      await transfer(url, file, (loaded, total) => this.send({ type: 'progress', id, code, loaded, total }));
      file.close();
    } catch (error) {
      closeQuietly(file);
      await removeFile(root, name).catch(() => undefined);
      throw error;
    }
  }

  /** Puts a complete part file in place and opens it. When that fails, the old map opens again if it is whole. */
  private replace(root: FileSystemDirectoryHandle, code: string): Promise<OpenMap> {
    return this.inTurn(code, async () => {
      this.replacing.add(code);
      this.closeMap(code);
      try {
        await swapIn(root, code);
        return await this.opened(code);
      } catch (error) {
        await this.opened(code).catch(() => undefined);
        throw error;
      } finally {
        this.replacing.delete(code);
      }
    });
  }

  /** Finishes what was cut off while a new map took its place. What fails is tried again the next time. */
  private async finishSwaps(root: FileSystemDirectoryHandle): Promise<void> {
    for (const code of (await namesIn(root)).map(codeFromMark)) {
      if (!code || this.downloading.has(code)) continue;
      await this.finishSwap(root, code).catch(() => undefined);
    }
  }

  private async finishSwap(root: FileSystemDirectoryHandle, code: string): Promise<void> {
    try {
      await this.replace(root, code);
    } catch (error) {
      if (!isMissing(error)) throw error;
      await removeFile(root, markNameFor(code));
    }
  }

  /** Removes what downloads left behind that the app's end cut off. */
  private async sweepParts(root: FileSystemDirectoryHandle): Promise<void> {
    const names = await namesIn(root);
    for (const name of names.filter(isPart)) {
      const code = codeFromPart(name);
      if (this.downloading.has(code) || names.includes(markNameFor(code))) continue;
      await removeFile(root, name).catch(() => undefined);
    }
  }

  /** One after another for each country, so that no two operations meet over its file. */
  private inTurn<T>(code: string, work: () => Promise<T>): Promise<T> {
    const before = this.turns.get(code) ?? Promise.resolve();
    const turn = before.then(work, work);
    this.turns.set(code, turn);
    return turn;
  }
}

async function sizeOf(file: FileSystemFileHandle): Promise<number> {
  try {
    return (await file.getFile()).size;
  } catch {
    return 0;
  }
}
