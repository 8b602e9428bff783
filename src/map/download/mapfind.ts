import { CONFIG } from '../../foundation/config/config';
import { isRecord, storedRecord } from '../../foundation/stored';
import { signedMapUrl } from './mapauth';
import { contentLength, fetchRange, firstBytes, isMap, MAGIC, totalSize } from './remote';

const HOUR_MS = 3_600_000;
const MINUTE_MS = 60_000;
const MB = 2 ** 20;

interface Finding {
  van: boolean;
  /** When the map service was asked, in milliseconds since 1970. */
  at: number;
  /** The file's size; absent when unknown. */
  bajt?: number;
}

const findings = storedRecord<Record<string, Finding>>({
  name: 'mapfind',
  read: (stored) => (isRecord(stored) ? Object.fromEntries(Object.entries(stored).flatMap(readFinding)) : undefined),
});

function readFinding([code, entry]: [string, unknown]): [string, Finding][] {
  if (!isRecord(entry)) return [];
  const bajt = Number(entry.bajt) || 0;
  return [[code, { van: entry.van === true, at: Number(entry.at) || 0, ...(bajt > 0 && { bajt }) }]];
}

const found = (code: string): Finding | undefined => findings.get()?.[code];

const running = new Map<string, Promise<boolean>>();

/** Whether the country's map was known when the game was released. */
export const ismert = (code: string): boolean => CONFIG.maps.available.some((known) => known === code);

/** Whether the map service may be asked about the country. */
export const jelolt = (code: string): boolean =>
  CONFIG.maps.discover.enabled && CONFIG.maps.discover.codes.includes(code);

/** Whether there is a map of the country. */
export async function van(code: string): Promise<boolean> {
  if (ismert(code)) return true;
  if (!jelolt(code)) return false;
  const known = found(code);
  if (known && isFresh(known)) return known.van;

  const asked = running.get(code);
  if (asked) return asked;
  const probe = ask(code).finally(() => {
    if (running.get(code) === probe) running.delete(code);
  });
  running.set(code, probe);
  return probe;
}

/** The size of the country's map in MB, null when unknown. */
export function meretMB(code: string): number | null {
  const listed = (CONFIG.maps.sizesMB as Record<string, number | undefined>)[code];
  if (listed) return listed;
  const known = found(code);
  return known?.van && known.bajt ? Math.round(known.bajt / MB) : null;
}

/** Forgets every answer. */
export function felejt(): void {
  running.clear();
  findings.clear();
}

function isFresh({ van, at }: Finding): boolean {
  const { okHours, missMinutes } = CONFIG.maps.discover;
  const age = Date.now() - at;
  return age >= 0 && age < (van ? okHours * HOUR_MS : missMinutes * MINUTE_MS);
}

async function ask(code: string): Promise<boolean> {
  const answer = await probal(code);
  // Without a network there is no answer to remember: the next call asks again.
  if (!answer) return false;
  const { van, bajt } = answer;
  findings.set({ ...findings.get(), [code]: { van, at: Date.now(), ...(bajt > 0 && { bajt }) } });
  return van;
}

/** Checks the first bytes of the file, since a server may answer with an error page in place of a map. */
async function probal(code: string): Promise<{ van: boolean; bajt: number } | null> {
  try {
    const answer = await fetchRange(await signedMapUrl(code), 0, MAGIC.length - 1);
    if (![200, 206].includes(answer.status) || !answer.body) {
      void answer.body?.cancel();
      return { van: false, bajt: 0 };
    }
    const size = totalSize(answer) || (answer.status === 200 ? contentLength(answer) : 0);
    const van = isMap(await firstBytes(answer, MAGIC.length));
    return { van, bajt: van ? size : 0 };
  } catch {
    return null;
  }
}
