/*
 * Finds the models whose stored size differs from the listed one and downloads them, several at a
 * time, telling the listeners after each file. Calls share one run and one set of listeners. A
 * later run compares afresh, so it tries again whatever failed or was skipped.
 */
import { CONFIG } from '../../foundation/config/config';
import { nativ } from '../../platform/platform';
import { fileOf } from './address';
import { appLetolt, appLista } from './appstore';
import { sharedRequests } from './sharedrequests';
import { modelList } from './list';

export interface MissingModels {
  /** File names. */
  nevek: string[];
  bajt: number;
}

/**
 * `bajt` adds up what was received, `osszBajt` what the list promised.
 */
export interface BulkProgress {
  kesz: number;
  ossz: number;
  bajt: number;
  osszBajt: number;
}

/**
 * After giving up, `kesz` and `hibas` may add up to less than `ossz`.
 */
export interface BulkResult {
  kesz: number;
  ossz: number;
  hibas: number;
  /** The network went away, and the rest wasn't tried. */
  feladta: boolean;
}

type ProgressListener = (progress: BulkProgress) => void;

const listeners = new Set<ProgressListener>();
const once = sharedRequests<BulkResult>();

/** The models that the installed app must still download; none in the browser. */
export async function hianyzik(): Promise<MissingModels> {
  if (!nativ) return { nevek: [], bajt: 0 };
  const [listed, kept] = await Promise.all([modelList(), appLista()]);
  // An absent model has the size undefined, so it counts as missing just like an outdated one. The
  // fallback is left out because it comes with the app.
  const missing = Object.entries(listed).filter(
    ([file, size]) => file !== fileOf(CONFIG.models.fallback) && kept[file] !== size,
  );
  return { nevek: missing.map(([file]) => file), bajt: missing.reduce((sum, [, size]) => sum + size, 0) };
}

/** Downloads the models that the installed app lacks. A call during a download joins it. */
export function letoltMind(onProgress?: ProgressListener): Promise<BulkResult> {
  // Added before joining, so a late caller hears of the next file even if the run began without
  // it.
  if (onProgress) listeners.add(onProgress);
  return once('', downloadMissing).finally(() => listeners.clear());
}

async function downloadMissing(): Promise<BulkResult> {
  const { downloadParallel, downloadGiveUp } = CONFIG.models;
  const { nevek, bajt: osszBajt } = await hianyzik();
  const progress: BulkProgress = { kesz: 0, ossz: nevek.length, bajt: 0, osszBajt };
  const tell = () => listeners.forEach((heard) => heard({ ...progress }));
  let hibas = 0;
  // Failures without a status since the last success. A refusal such as 404 neither raises nor
  // resets it.
  let unreached = 0;
  let feladta = false;

  async function fetchOne(file: string): Promise<void> {
    const got = await appLetolt(file);
    if (got.ok) {
      unreached = 0;
      progress.kesz += 1;
      progress.bajt += got.bytes;
    } else {
      hibas += 1;
      if (!got.status) unreached += 1;
      // Once set, it stays: a download still under way may succeed and reset `unreached`, but the
      // run ends all the same.
      feladta ||= unreached >= downloadGiveUp;
    }
    tell();
  }

  // One iterator for all workers, so no name is handed out twice. A worker that returns early
  // doesn't close it for the others.
  const waiting = nevek.values();
  async function work(): Promise<void> {
    for (const file of waiting) {
      if (feladta) return;
      await fetchOne(file);
    }
  }
  // Gives the totals before the first file ends, and also when nothing is missing.
  tell();
  await Promise.all(Array.from({ length: downloadParallel }, work));
  return { kesz: progress.kesz, ossz: progress.ossz, hibas, feladta };
}
