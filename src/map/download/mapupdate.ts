import { CONFIG } from '../../foundation/config/config';
import { receive } from '../../foundation/receive';
import { isRecord, storedRecord } from '../../foundation/stored';
import { MapHeader } from '../file/header';
import type { MapInfo } from '../worker/messages';
import { LEGACY_CODE } from '../worker/names';
import { signedMapUrl } from './mapauth';
import { contentLength, fetchRange, firstBytes, isMap, MAGIC, totalSize } from './remote';

/** How many bytes are read first: enough for nearly every header. */
const PROBE = 16 * 1024;
const MAGIC_LEN = MAGIC.length;
const LARGEST_HEADER = 2 ** 20;

export interface RemoteVersion {
  version: string | null;
  comment: string | null;
  /** Milliseconds since 1970. */
  creationDate: number;
  /** 0 when unknown. */
  bytes: number;
}

export interface UpdateOffer {
  code: string;
  url: string;
  /** The version on the device; null for a map without one, which counts as outdated. */
  helyi: string | null;
  tavoli: string;
  /** 0 when unknown. */
  bytes: number;
}

/** An open map and its country. */
export type InstalledMap = Pick<MapInfo, 'code' | 'comment'> & { country?: string | null };

const postponed = storedRecord<Record<string, unknown>>({
  name: 'mapskip',
  read: (stored) => (isRecord(stored) ? stored : undefined),
});

export const enabled = (): boolean => CONFIG.maps.update.enabled;

/** Reads the edition from a header's comment, such as "kestrine/1 v:2026-09-16 osm:2026-09-16". */
export function versionOf(comment: string | null | undefined): string | null {
  if (!comment?.startsWith('kestrine/')) return null;
  return /(?:^|\s)v:(\S*)/.exec(comment)?.[1] || null;
}

/** Remembers that the player put off this edition. */
export function skip(code: string, version: string): void {
  postponed.set({ ...postponed.get(), [code]: version });
}

export const skipped = (code: string, version: string): boolean => postponed.get()?.[code] === version;

/**
 * The maps whose edition on the service differs from the device's, except editions that the player put off. Updates for
 * `kotelezo` countries can't be put off.
 */
export async function check(
  maps: readonly InstalledMap[],
  { kotelezo = [] }: { kotelezo?: readonly (string | null | undefined)[] } = {},
): Promise<UpdateOffer[]> {
  if (!enabled()) return [];
  const offers: UpdateOffer[] = [];
  for (const { code: name, country, comment } of maps) {
    const code = country || name;
    if (!code || code === LEGACY_CODE) continue;
    const remote = await remoteVersion(await signedMapUrl(code));
    const helyi = versionOf(comment);
    const tavoli = remote?.version;
    if (!tavoli || tavoli === helyi) continue;
    if (!kotelezo.includes(code) && skipped(code, tavoli)) continue;
    const url = await signedMapUrl(code);
    offers.push({ code, url, helyi, tavoli, bytes: remote.bytes || (await remoteSize(url)) });
  }
  return offers;
}

/** Reads only the start of the remote file; null if no header came, as from a server that can't send parts of files. */
export async function remoteVersion(url: string): Promise<RemoteVersion | null> {
  try {
    const head = await remoteHeader(url);
    if (!head) return null;
    const { bytes } = head;
    const { comment, creationDate } = new MapHeader({
      size: bytes.length,
      readSync: (offset, length) => bytes.subarray(offset, offset + length),
    });
    return { version: versionOf(comment), comment, creationDate, bytes: head.total };
  } catch {
    return null;
  }
}

/** The size of the remote file in bytes; 0 when unknown. */
export async function remoteSize(url: string): Promise<number> {
  try {
    const answer = await receive(url, { method: 'HEAD', cache: 'no-store' });
    return answer.ok ? contentLength(answer) : 0;
  } catch {
    return 0;
  }
}

interface Slice {
  bytes: Uint8Array;
  /** The whole file's size, 0 when unknown. */
  total: number;
}

async function slice(url: string, from: number, to: number): Promise<Slice | null> {
  const answer = await fetchRange(url, from, to);
  if (answer.status === 206) return { bytes: await firstBytes(answer, to - from + 1), total: totalSize(answer) };
  // Any other answer may be the whole file: too much to download for a version number.
  void answer.body?.cancel();
  return null;
}

async function remoteHeader(url: string): Promise<Slice | null> {
  const head = await slice(url, 0, PROBE - 1);
  if (!head || head.bytes.length < MAGIC_LEN + 4 || !isMap(head.bytes)) return null;
  const length = new DataView(head.bytes.buffer, head.bytes.byteOffset).getUint32(MAGIC_LEN);
  if (length > LARGEST_HEADER) return null;
  // `length` leaves out the file's first 24 bytes: the magic text and `length` itself. Both sums add them and a few to
  // spare.
  if (length + 28 <= head.bytes.length) return head;
  const longer = await slice(url, 0, length + 84);
  return { bytes: (longer ?? head).bytes, total: head.total };
}
