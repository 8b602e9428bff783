import { publishSiege } from '../../foundation/client/api';
import type { PlaceReport } from '../../foundation/client/wire';
import { CONFIG } from '../../foundation/config/config';
import type { TrialKind } from '../../foundation/config/config.quests';
import { listen } from '../../foundation/events';
import { t, type TextKey } from '../../foundation/text/strings';
import type { ClaimDetail, LostDetail } from '../chronicle/claim';
import { claim, release } from '../chronicle/placeops';
import { add as addMessage } from '../inbox/messages';
import { tellGarrisons } from './garrisons';

/** A trial that the player has won. */
export interface WonDetail {
  key: string;
  kind: TrialKind;
  owner: string | null;
  mine: boolean;
  /** The win also made the place the player's. */
  claimed: boolean;
  firstOfType: boolean;
  place?: PlaceReport;
}

declare module '../../foundation/events' {
  interface AppEvents {
    'kestrine:won': WonDetail;
  }
}

/** A place's own name, or the name of its type if it has none. */
export const placeName = ({ name, type }: { name: string; type: string }): string =>
  name || (type && t(`poi.${type}` as TextKey));

function onClaim({ key, type, name, lon, lat, at }: ClaimDetail): void {
  addMessage('msg.claimed', { place: placeName({ name, type }) }, { kind: 'good', lon, lat });
  claim({ key, type, name, lon, lat, at });
}

function onWon({ kind, owner, mine, claimed, place }: WonDetail): void {
  // The server decides whether the owner is told of the siege.
  if (owner && !mine && !claimed && place) void publishSiege({ ...place, kind });
}

function onLost({ key, type, name, lon, lat, at, reason }: LostDetail): void {
  const place = placeName({ name, type });
  if (reason === 'vanished') {
    addMessage('msg.vanished', { place, n: CONFIG.vanished.coins }, { at });
  } else {
    const text = reason === 'death' ? 'msg.lostDeath' : 'msg.lostPenalty';
    addMessage(text, { place }, { kind: 'bad', at, lon, lat });
  }
  release({ key, lon, lat, at });
}

/** Keeps the inbox and the game server in step with what the player wins, guards and loses. */
export function followPlaces(): void {
  listen('kestrine:claim', onClaim);
  listen('kestrine:won', onWon);
  listen('kestrine:lost', onLost);
  listen('kestrine:guards', () => void tellGarrisons());
  window.addEventListener('online', () => void tellGarrisons());
}
