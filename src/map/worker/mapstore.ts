import { isWhole } from '../file/header';
import { MapFile } from '../file/mapsforge';
import { ALL_GROUPS, DETAIL, GRID } from '../tiles/tilebuild';
import {
  closeQuietly,
  DAMAGED,
  isInUse,
  isMissing,
  namesIn,
  openSync,
  removeFile,
  sourceFromHandle,
  storeRoot,
  type StoredSource,
  type SyncHandle,
} from './filestore';
import type { DownloadResult, MapInfo, OpenedMaps, StorageStatus, StoredMap, TileWorkerProgress } from './messages';
import { codeFromMark, codeFromName, codeFromPart, fileNameFor, LEGACY_CODE, markNameFor } from './names';
import { messageOf } from './storagecheck';
import { filesOf, swapIn, tidy } from './swap';
import { type Report, type Sign, transfer } from './transfer';

export interface OpenMapFile {
  fileName: string;
  handle: SyncHandle;
  source: StoredSource;
  map: MapFile;
  info: MapInfo;
}

/** A file of this many bytes or fewer is a broken one. */
const NO_MAP_BYTES = 1024;

/** The country maps on the device. The `handle…` methods answer requests to the tile worker. */
export class MapStore {
  /** By country, in the order of opening. */
  readonly openMaps = new Map<string, OpenMapFile>();
  private readonly replacing = new Map<string, Promise<unknown>>();
  private readonly send: (progress: TileWorkerProgress) => void;

  constructor(send: (progress: TileWorkerProgress) => void) {
    this.send = send;
  }

  async handleStatus(): Promise<StorageStatus> {
    const root = await storeRoot();
    await this.tidyUp(root);
    const maps = await this.storedMaps(root);
    for (const map of maps) {
      const open = this.openMaps.get(map.code);
      if (open) map.bbox = open.info.bbox;
    }
    // Older iPhones have no estimate().
    const { quota = 0, usage = 0 } = (await navigator.storage.estimate?.().catch(() => undefined)) ?? {};
    return { maps, hasMap: maps.length > 0, quota, usage };
  }

  async handleOpen(): Promise<OpenedMaps> {
    const maps: MapInfo[] = [];
    const failed: OpenedMaps['failed'] = [];
    let inUse: unknown;
    const stored = (await this.storedMaps(await storeRoot())).map(({ code }) => code);
    // Includes the open maps: one whose file is gone must be reported, too.
    for (const code of new Set([...stored, ...this.openMaps.keys()])) {
      try {
        maps.push((await this.openMap(code)).info);
      } catch (error) {
        if (isInUse(error)) inUse = error;
        failed.push({ code, error: messageOf(error) });
      }
    }
    if (maps.length) return { maps, failed, groups: ALL_GROUPS, grid: GRID, detail: DETAIL };
    if (inUse) throw inUse;
    const codes = failed.map(({ code }) => code).join(', ');
    if (!codes) throw new Error('nincs letöltött térkép');
    throw Object.assign(new Error(`egyik térkép sem nyitható meg: ${codes}`), { name: DAMAGED });
  }

  /**
   * Downloads a country's map. The old map stays in use until the new one is complete, and is kept if the download
   * fails.
   */
  async handleDownload(id: number, url: string, sign: Sign, country?: string): Promise<DownloadResult> {
    const code = country?.toLowerCase() || LEGACY_CODE;
    const known = this.openMaps.get(code);
    return navigator.locks.request(downloadLock(code), async () => {
      // Another tab may have downloaded the map, perhaps while this one waited.
      const brought = await this.openMap(code).catch(() => undefined);
      const { info } = brought && brought !== known ? brought : await this.download(id, url, sign, code);
      return { code, size: info.size, info };
    });
  }

  /** Removes a country's map or, without a country, all maps. Tries every map before it reports a failure. */
  async handleRemove(country?: string): Promise<true> {
    const root = await storeRoot();
    const codes = country ? [country.toLowerCase()] : await storedCodes(root);
    const removals = codes.map((code) =>
      inTurn(code, async () => {
        this.closeMap(code);
        // The file that holds the map is removed first: this fails while another tab reads it, and then its mark must
        // stay, too.
        const { map } = await filesOf(root, code);
        try {
          for (const name of [map, markNameFor(code), fileNameFor(code)]) await removeFile(root, name);
        } catch (error) {
          // A map that can't be removed stays in use.
          await this.openFile(code).catch(() => undefined);
          throw error;
        }
      }),
    );
    for (const removal of await Promise.allSettled(removals)) {
      if (removal.status === 'rejected') throw removal.reason;
    }
    return true;
  }

  async storedMaps(root: FileSystemDirectoryHandle): Promise<StoredMap[]> {
    const maps: StoredMap[] = [];
    for (const code of await storedCodes(root)) {
      const size = this.openMaps.get(code)?.info.size ?? (await sizeOf(root, (await filesOf(root, code)).map));
      if (size > NO_MAP_BYTES) maps.push({ code, size });
    }
    return maps;
  }

  /** Reads the open maps, after waiting for those that are just being replaced. */
  async read<T>(work: (maps: ReadonlyMap<string, OpenMapFile>) => T): Promise<T> {
    await Promise.allSettled(this.replacing.values());
    return work(this.openMaps);
  }

  openMap(code: string): Promise<OpenMapFile> {
    return inTurn(code, () => this.openFile(code));
  }

  private async openFile(code: string): Promise<OpenMapFile> {
    const root = await storeRoot();
    const { map: name } = await filesOf(root, code);
    const known = this.openMaps.get(code);
    if (known?.fileName === name) {
      if (canBeRead(known.source)) return known;
      // Some browsers can't open a file twice, so the old handle is closed first.
      closeQuietly(known.handle);
    }
    const handle = await openSync(root, name, 'read-only');
    try {
      const source = sourceFromHandle(handle);
      if (known) source.readSync(...known.source.rangeToCheck);
      const map = new MapFile(source);
      if (!isWhole(map)) throw new Error('a térképfájl csonka');
      const open = { fileName: name, handle, source, map, info: { code, size: map.source.size, ...map.info } };
      // The old file may still be open, if another tab has brought a new edition.
      if (known) closeQuietly(known.handle);
      this.openMaps.set(code, open);
      return open;
    } catch (error) {
      closeQuietly(handle);
      throw error;
    }
  }

  /** Closes a map. Its file stays. */
  closeMap(code: string): true {
    const open = this.openMaps.get(code);
    if (open) closeQuietly(open.handle);
    this.openMaps.delete(code);
    return true;
  }

  private async download(id: number, url: string, sign: Sign, code: string): Promise<OpenMapFile> {
    const root = await storeRoot();
    await inTurn(code, () => tidy(root, code));
    const { spare } = await filesOf(root, code);
    const file = await openSync(root, spare, 'readwrite');
    try {
      const report: Report = (loaded, total) => this.send({ type: 'progress', id, code, loaded, total });
      await transfer(url, file, report, sign);
      file.close();
    } catch (error) {
      closeQuietly(file);
      await removeFile(root, spare).catch(() => undefined);
      throw error;
    }
    return this.replace(root, code, spare);
  }

  /** Puts a complete download in the old map's place and opens it. When that fails, the old map is opened again. */
  private async replace(root: FileSystemDirectoryHandle, code: string, spare: string): Promise<OpenMapFile> {
    const replaced = inTurn(code, async () => {
      this.closeMap(code);
      try {
        await swapIn(root, code, spare);
        return await this.openFile(code);
      } catch (error) {
        await this.openFile(code).catch(() => undefined);
        throw error;
      }
    });
    this.replacing.set(code, replaced);
    return replaced.finally(() => this.replacing.delete(code));
  }

  /** Cleans up after downloads that were cut off, or couldn't take the old map's name while another tab read it. */
  private async tidyUp(root: FileSystemDirectoryHandle): Promise<void> {
    const names = await namesIn(root);
    for (const code of new Set(names.map((name) => codeFromPart(name) || codeFromMark(name)))) {
      if (!code) continue;
      await navigator.locks.request(downloadLock(code), { ifAvailable: true }, async (isFree) => {
        if (isFree) await inTurn(code, () => tidy(root, code));
      });
    }
  }
}

function canBeRead(source: StoredSource): boolean {
  try {
    source.readSync(...source.rangeToCheck);
    return true;
  } catch {
    return false;
  }
}

/** The name of the lock that a tab holds while it downloads the country's map. */
const downloadLock = (code: string) => `kestrine.download.${code}`;

/** Runs the operations on a country's files one after another, across all tabs. */
function inTurn<T>(code: string, work: () => Promise<T>): Promise<T> {
  return navigator.locks.request(`kestrine.map.${code}`, work);
}

/** The countries of all stored maps, in alphabetical order. */
async function storedCodes(root: FileSystemDirectoryHandle): Promise<string[]> {
  const codes = (await namesIn(root)).map((name) => codeFromName(name) || codeFromMark(name));
  return [...new Set(codes)].filter(Boolean).toSorted();
}

async function sizeOf(root: FileSystemDirectoryHandle, name: string): Promise<number> {
  try {
    return (await (await root.getFileHandle(name)).getFile()).size;
  } catch (error) {
    // Some browsers hide the size of a file that another tab has open, which is no sign of a broken one.
    return isMissing(error) ? 0 : Infinity;
  }
}
