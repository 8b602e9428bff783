import type { PlaceReport } from '../../foundation/client/wire';
import { poiDisplayName } from '../../foundation/config/helpers';
import { announce } from '../../foundation/events';
import { mergeRemote, type ChronicleRow } from '../chronicle/exchange';
import { load, save } from '../chronicle/log';
import { tenyleges } from '../chronicle/owner';
import { claim, release } from '../chronicle/placeops';
import { idFrom, lastOwnerChange } from '../chronicle/rows';
import { siegeRows } from '../chronicle/siege';
import { moveGarrison } from '../guards/guards';
import { player } from '../player/player';

/** The id follows from the content: each of the player's devices may detect the move, and must write the same rows. */
const row = (key: string, kind: string, at: number) => ({ id: idFrom(`${key}|${kind}|${at}`), kind, at });

const whereabouts = (to: PlaceReport) => ({ type: to.type, name: poiDisplayName(to), lon: to.lon, lat: to.lat });

/**
 * Moves a place of the player's to where the map draws it now, with its guards and the date of its claim. False when it
 * isn't the player's, or the new spot isn't free.
 */
export function moveHolding(from: string, to: PlaceReport): boolean {
  const place = load().get(from);
  const there = tenyleges(to.key);
  if (place?.owner !== player.name || there.owner !== null) return false;

  const won = lastOwnerChange(place);
  // The date of the old claim is kept, so that another player who won the place later stays its owner.
  const since = Math.max(won?.at ?? place.since, there.changed + 1);
  const lost = Math.max((won?.at ?? place.since) + 1, place.last);
  const { type, name, lon, lat } = place;
  const moved = whereabouts(to);
  const rows: ChronicleRow[] = [
    { ...row(from, 'lost', lost), by: player.name, place: from, type, name, lon, lat },
    { foe: '', quiz: '', ...won, ...row(to.key, 'claim', since), by: player.name, ...moved, place: to.key },
  ];
  moveGarrison(from, to.key, since);
  mergeRemote(rows);
  announce('kestrine:reconciled');
  release({ key: from, lon, lat, at: lost });
  claim({ key: to.key, ...moved, at: since });
  return true;
}

/**
 * Moves a siege of the player's to where the map draws the place now. The trials won so far count there from now on.
 */
export function moveSiege(from: string, to: PlaceReport): void {
  const log = load();
  const place = log.get(from);
  const { tavoli, since } = tenyleges(from);
  const wins = siegeRows(place, player.name, tavoli ? since : 0);
  if (!place || wins.length === 0) return;
  save(new Map(log).set(from, { ...place, entries: place.entries.filter((entry) => !wins.includes(entry)) }));
  mergeRemote(wins.map((win) => ({ ...win, ...row(to.key, win.kind, win.at), ...whereabouts(to), place: to.key })));
  announce('kestrine:reconciled');
}
