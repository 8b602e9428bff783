import { asCount, asLabel, asLat, asLon, asMoment, isPlaceKey } from '../../foundation/bounds';
import { CONFIG } from '../../foundation/config/config';
import { asText, registerClear, isRecord, storedRecord } from '../../foundation/stored';
import { kanonikus } from './key';
import { capped, sorrend, type ChronicleEntry, type Log, type PlaceRecord } from './rows';

/** The version of the key format. Since version 2, positions in keys are measured from a fixed point. */
const KULCS_VALTOZAT = 2;

interface ChronicleState {
  kulcs?: number;
  places: Record<string, PlaceRecord>;
}

function asPlace(value: unknown): PlaceRecord | undefined {
  if (!isRecord(value)) return undefined;
  const entries = Array.isArray(value.entries) ? (value.entries as ChronicleEntry[]).filter(isRecord) : [];
  return {
    type: asLabel(value.type, 'type'),
    name: asLabel(value.name, 'name'),
    first: asMoment(value.first),
    last: asMoment(value.last) ?? 0,
    lon: asLon(value.lon),
    lat: asLat(value.lat),
    owner: asText(value.owner) || null,
    since: asMoment(value.since) ?? 0,
    claims: asCount(value.claims),
    entries: entries.map((row) => ({ ...row, at: asMoment(row.at) ?? 0 })),
  };
}

const record = storedRecord<ChronicleState>({
  name: 'chronicle',
  version: 1,
  read(stored) {
    if (!isRecord(stored) || !isRecord(stored.places)) return undefined;
    const places = Object.entries(stored.places).map(([key, place]) => [key, asPlace(place)] as const);
    const sound = places.filter(([key, place]) => place && isPlaceKey(key));
    return { kulcs: Number(stored.kulcs), places: Object.fromEntries(sound) as ChronicleState['places'] };
  },
});

/** Kept in memory, since every read of the store copies its whole text. */
let log: Log | undefined;

/** Makes the next `load` read the store again, after something else has written the log there. */
export const reloadLog = (): void => void (log = undefined);

if (typeof window !== 'undefined') {
  // Another tab of the game has changed the store.
  window.addEventListener('storage', reloadLog);
}

export function load(): Log {
  if (log) return log;
  const stored = record.get();
  log = new Map(Object.entries(stored?.places ?? {}));
  if (stored && stored.kulcs !== KULCS_VALTOZAT) save(atkulcsol(log));
  return log;
}

let isRefused = false;

/** Whether the device refused to store the log, which is then lost when the game closes. */
export const isLogUnsaved = (): boolean => isRefused;

export function save(changed: Log): void {
  log = changed;
  isRefused = !record.set({ kulcs: KULCS_VALTOZAT, places: Object.fromEntries(changed) });
}

export function clearChronicle(): void {
  log = undefined;
  record.clear();
}

registerClear(clearChronicle, 'chronicle');

export function atkulcsol(old: Log): Log {
  const places = new Map<string, PlaceRecord>();
  for (const [key, place] of old) {
    const canonical = kanonikus(key, place.lon, place.lat);
    const there = places.get(canonical);
    places.set(canonical, there ? osszefesul(there, place) : place);
  }
  return places;
}

/** Merges two records that turned out to be of the same place. `a` is the one that was recorded first. */
export function osszefesul(a: PlaceRecord, b: PlaceRecord): PlaceRecord {
  const rows = [...a.entries, ...b.entries];
  const entries = rows.filter((row, i) => rows.findIndex(({ id }) => id === row.id) === i);
  // The owner can't be read from the rows, since old claims may have been dropped.
  const held = b.owner !== null && (a.owner === null || b.since > a.since) ? b : a;
  const firsts = [a.first, b.first].filter((first) => typeof first === 'number');
  return {
    ...b,
    ...a,
    entries: capped(entries.toSorted(sorrend)),
    owner: held.owner,
    since: held.owner === null ? 0 : held.since,
    first: firsts.length > 0 ? Math.min(...firsts) : undefined,
    last: Math.max(a.last, b.last),
    claims: Math.max(a.claims ?? 0, b.claims ?? 0),
    lon: a.lon ?? b.lon,
    lat: a.lat ?? b.lat,
  };
}

/** Drops the surplus places with the oldest activity. Places that `me` holds are neither dropped nor counted. */
export function trim(places: Log, me: string): Log {
  const others = [...places].filter(([, place]) => place.owner !== me).toSorted(([, a], [, b]) => a.last - b.last);
  const surplus = others.length - CONFIG.chronicle.maxPlaces;
  if (surplus <= 0) return places;
  const forgotten = new Set(others.slice(0, surplus).map(([key]) => key));
  return new Map([...places].filter(([key]) => !forgotten.has(key)));
}
