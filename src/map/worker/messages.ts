import type { GeoBBox, LonLat, MapFileInfo } from '../file/types';
import type { FeatureCategory, FeatureGroup, TileFeature } from '../tiles/types';
import type { WalkRoute, WalkStart } from '../walks/types';

export interface StorageCheck {
  secureContext: boolean;
  hasStorage: boolean;
  opfs: boolean;
  syncHandle: boolean;
  syncReady?: boolean;
  streamingFetch: boolean;
  error?: string;
}

export interface StoredMap {
  code: string;
  size: number;
  /** Known only while the map is open. */
  bbox?: GeoBBox;
}

export interface StorageStatus {
  maps: StoredMap[];
  hasMap: boolean;
  quota: number;
  usage: number;
}

export interface MapInfo extends MapFileInfo {
  code: string;
  size: number;
}

export interface OpenedMaps {
  maps: MapInfo[];
  failed: { code: string; error: string }[];
  groups: readonly FeatureGroup[];
  grid: { min: number; max: number };
  detail: { min: number; max: number };
}

export interface DownloadResult {
  code: string;
  size: number;
  info: MapInfo;
}

/** Categories whose features are wanted at a fixed zoom, independent of the detail that is drawn. */
export interface SiteRequest {
  cats: FeatureCategory[];
  zoom?: number;
}

export interface SiteRecord {
  cat: FeatureCategory;
  name: string;
  lon: number;
  lat: number;
}

export interface DisplayTile {
  type: 'FeatureCollection';
  meta: { z: number; x: number; y: number; dz: number; maps: string[]; culled?: number; ms: number };
  features: TileFeature[];
  sites?: SiteRecord[];
  poiFeatures?: TileFeature[] | null;
}

export interface PlaceOptions {
  zoom?: number;
  radiusKm?: number;
  fallbackZoom?: number;
  fallbackRadiusKm?: number;
  weights?: Record<string, number>;
}

export interface SettlementResult {
  name: string;
  place: string;
  distance: number;
}

export interface TourOptions {
  lengths?: number[];
  /** The player's local date, which seeds the choice of targets. */
  day?: string;
  /** A start shown earlier that is to be shown again. */
  start?: { lon: number; lat: number } | null;
  maxMeters?: number;
  minMeters?: number;
  avoid?: LonLat[];
  avoidMeters?: number;
}

export interface WalkResult {
  start: WalkStart | null;
  routes: Record<number, WalkRoute | null>;
  ms: number;
}

/** Every request to the tile worker: what it carries and what comes back. */
export interface TileWorkerMessages {
  check: { payload: object; result: StorageCheck };
  status: { payload: object; result: StorageStatus };
  /** With each message to `signer` the worker asks for the address with a new signature. */
  download: { payload: { url: string; code?: string; signer: MessagePort }; result: DownloadResult };
  open: { payload: object; result: OpenedMaps };
  tile: {
    payload: {
      z: number;
      x: number;
      y: number;
      /** The detail zoom: the lower it is, the more is left out. */
      dz: number;
      sites?: SiteRequest | null;
      poi?: SiteRequest | null;
      /** Groups that aren't drawn. Of their features, only those that `poi` asks for are returned. */
      hidden?: ReadonlySet<string>;
    };
    result: DisplayTile;
  };
  place: { payload: { lon: number; lat: number; opts?: PlaceOptions }; result: SettlementResult | null };
  walk: { payload: { lon: number; lat: number } & TourOptions; result: WalkResult };
  close: { payload: { code: string }; result: true };
  remove: { payload: { code?: string }; result: true };
}

export type TileWorkerType = keyof TileWorkerMessages;

export type PayloadOf<K extends TileWorkerType> = TileWorkerMessages[K]['payload'];
export type ResultOf<K extends TileWorkerType> = TileWorkerMessages[K]['result'];
export type RequestOf<K extends TileWorkerType> = { id: number; type: K } & PayloadOf<K>;

export type TileWorkerRequest = { [K in TileWorkerType]: RequestOf<K> }[TileWorkerType];

export type TileWorkerReply =
  { id: number; ok: true; result: unknown } | { id: number; ok: false; error: string; name: string };

export interface TileWorkerProgress {
  type: 'progress';
  id: number;
  code: string;
  loaded: number;
  /** 0 when the server announced none. */
  total: number;
}
