export { poiKey, type KeyedPlace } from './key';
export { clearChronicle } from './log';
export { WIN_KINDS, type ChronicleEntry } from './rows';
export { costText, zsoldFelar, type WinsByKind } from './siege';
export { isMine, isOwned, ownerOf, type PlaceOwner } from './owner';
export { setRemoteArea } from './remote';
export {
  record,
  releaseOne,
  releasePlace,
  siegeKeys,
  siegeState,
  type ClaimDetail,
  type LossReason,
  type LostDetail,
  type RecordOutcome,
  type ReleasedPlace,
  type SiegeStanding,
  type TrialWin,
} from './claim';
export {
  claimsFor,
  entriesFor,
  entryText,
  knowsType,
  myPlaces,
  placeEvent,
  shortDate,
  summary,
  type ChronicleSummary,
  type LastOwnerChange,
  type OwnedPlace,
} from './queries';
export {
  adoptServerState,
  exportAll,
  mergeRemote,
  renameOwner,
  type ChronicleRow,
  type PlaceVerdict,
} from './exchange';
