import { type GeolocationPlugin, type GeoPosition, quietly } from './bridge';

/** `code`: 1 not permitted, 2 no position, 3 too late, as the browser counts them. */
export interface GeoError {
  code: number;
  message: string;
}

export interface GeoOptions {
  enableHighAccuracy?: boolean;
  /** Milliseconds. */
  timeout?: number;
}

type Heard = (position: GeoPosition) => void;
type Failed = (error: GeoError) => void;

/** What the game uses of the browser's own service. */
export interface GeolocationService {
  getCurrentPosition(ok: Heard, err?: Failed, options?: GeoOptions): void;
  watchPosition(ok: Heard, err?: Failed, options?: GeoOptions): number;
  clearWatch(id: number): void;
}

const NOT_PERMITTED = 1;

const CAUSES = [
  { code: NOT_PERMITTED, codes: /GLOC-000[378]$/, words: /denied|restricted|not enabled|not authori[sz]ed/i },
  { code: 3, codes: /GLOC-0010$/, words: /timeout|time out|in time/i },
];

function geoError(failure: unknown): GeoError {
  const { code, message } = Object(failure) as { code?: string; message?: string };
  const text = message ?? (typeof failure === 'string' ? failure : '');
  const cause = CAUSES.find(({ codes, words }) => codes.test(code ?? '') || words.test(text));
  return { code: cause?.code ?? 2, message: text };
}

/** Calls `err` with a time-out after the options' time; without one, never. */
function startTimer(err: Failed | undefined, { timeout = 0 }: GeoOptions = {}) {
  if (!Number.isFinite(timeout) || timeout <= 0) return undefined;
  return setTimeout(() => err?.({ code: 3, message: 'Timeout expired' }), timeout);
}

const wanted = (options?: GeoOptions) => ({ enableHighAccuracy: options?.enableHighAccuracy === true });

/**
 * The plug-in in the shape of the browser's service.
 * Time-outs are measured here: on iOS one that the plug-in measures ends every watch it runs.
 */
export function natGeolocation(G: GeolocationPlugin): GeolocationService {
  interface Watch {
    pluginId?: string;
    silence?: ReturnType<typeof startTimer>;
  }
  const watches = new Map<number, Watch>();
  let lastId = 0;

  return {
    getCurrentPosition(ok, err, options) {
      let settled = false;
      const first =
        <T>(tell?: (outcome: T) => void) =>
        (outcome: T) => {
          if (settled) return;
          settled = true;
          clearTimeout(timer);
          tell?.(outcome);
        };
      const timer = startTimer(first(err), options);
      const ask = async () => G.getCurrentPosition(wanted(options));
      ask().then(
        first(ok),
        first((failure: unknown) => err?.(geoError(failure))),
      );
    },

    watchPosition(ok, err, options) {
      const id = ++lastId;
      const watch: Watch = {};
      watches.set(id, watch);

      const listenForSilence = () => {
        clearTimeout(watch.silence);
        watch.silence = startTimer(err, options);
      };
      const fail = (failure: unknown) => {
        if (!watches.has(id)) return;
        const error = geoError(failure);
        // Without permission there is nothing to wait for.
        if (error.code === NOT_PERMITTED) clearTimeout(watch.silence);
        err?.(error);
      };
      const hear = (position: GeoPosition | null, failure?: unknown) => {
        if (failure || !position) {
          fail(failure);
        } else if (watches.has(id)) {
          listenForSilence();
          ok(position);
        }
      };

      listenForSilence();
      const start = async () => G.watchPosition(wanted(options), hear);
      start().then((pluginId) => {
        if (watches.has(id)) watch.pluginId = pluginId;
        else quietly(() => G.clearWatch({ id: pluginId }));
      }, fail);
      return id;
    },

    clearWatch(id) {
      const watch = watches.get(id);
      if (!watch) return;
      watches.delete(id);
      clearTimeout(watch.silence);
      const { pluginId } = watch;
      if (pluginId !== undefined) quietly(() => G.clearWatch({ id: pluginId }));
    },
  };
}
