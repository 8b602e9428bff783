import type { PlaceReport } from '../foundation/client/wire';
import { CONFIG } from '../foundation/config/config';
import { rezeg } from '../foundation/device/haptics';
import { announce } from '../foundation/events';
import { t, type TextKey } from '../foundation/text/strings';
import { record, siegeState, type SiegeStanding, type TrialWin } from '../game/chronicle/claim';
import { poiKey } from '../game/chronicle/key';
import { costText } from '../game/chronicle/siege';
import { player, type XpGain } from '../game/player/player';
import type { MapPoint } from '../windows/doors';

export interface WinResult {
  /** Experience for the trial, including that for a new type of place. */
  xp: number;
  level: XpGain;
  /** This win made the place the player's. */
  claimed: boolean;
  firstOfType: boolean;
  /** The state of the siege after the win. */
  siege: SiegeStanding;
  at: MapPoint;
}

/** Books a trial that was won at this place. */
export function questWon(item: Omit<PlaceReport, 'key'>, what: TrialWin, baseXp: number): WinResult {
  const { type, name, lon, lat } = item;
  const { owner, mine } = siegeState(item);
  const { claimedNow: claimed, firstOfType } = record(item, what);
  const xp = baseXp + (firstOfType ? CONFIG.progress.xp.newPoiType : 0);
  const level = player.addXp(xp, what.kind);
  const key = poiKey(item);
  const place = { key, type, name, lon, lat };
  // `owner` and `mine` are from before the win: they tell whether the player won against a rival.
  announce('kestrine:won', { key, kind: what.kind, owner, mine, claimed, firstOfType, place });
  rezeg('gyozelem');
  return { xp, level, claimed, firstOfType, siege: siegeState(item), at: { lon, lat } };
}

function rankLine(gift: number): string {
  const line = t('level.rank', { rank: t(player.rank as TextKey) });
  return gift > 0 ? `${line}  ${t('level.gift', { n: gift })}` : line;
}

/** Lines on the level and the rank that the player has just reached, if any. */
export const levelLines = ({ leveled, level, ranked, gift }: XpGain): string[] =>
  [leveled ? t('level.up', { level }) : '', ranked ? rankLine(gift) : ''].filter(Boolean);

/** Lines on what a win brought, besides the trial's coins. */
export function gainLines({ xp, level, claimed, firstOfType, siege }: WinResult): string[] {
  const missing = claimed ? '' : costText(siege.leftBy);
  return [
    // A rival who took the place during the siege explains why more is missing than before.
    siege.owner !== null && !siege.mine ? t('claim.theirs', { name: siege.owner }) : '',
    missing && t('chronicle.siege', { what: missing }),
    xp > 0 ? t('quest.xp', { n: xp }) : '',
    firstOfType ? t('quest.firstOfType') : '',
    claimed ? t('chronicle.claimed') : '',
    ...levelLines(level),
  ].filter(Boolean);
}

/** Announces a place that was won. `head` is the trial's own line, `extra` what else the trial brought. */
export function claimNotice(head: string, extra: string[], won: WinResult): void {
  const title = t('chronicle.claimed');
  const gains = gainLines(won).filter((line) => line !== title);
  announce('kestrine:notice', { icon: 'win', kind: 'good', title, lines: [head, ...extra, ...gains], unnep: won.at });
}
