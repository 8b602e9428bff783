import { avatarStamp } from '../game/avatar/avatar';
import * as bag from '../game/bag/inventory';
import { exportAll } from '../game/chronicle/exchange';
import * as eagle from '../game/eagle/eagle';
import * as guards from '../game/guards/guards';
import { pending } from '../game/inbox/messages';
import * as missions from '../game/missions/store';
import { player } from '../game/player/player';

/** A short text that changes with everything the server keeps, so that no room has to tell of its changes. */
export function fingerprint(): string {
  const { xp, coins, hp, elixir, name, daily, deaths } = player.snapshot();
  const { pool, places } = guards.snapshot();
  return [
    xp,
    coins,
    hp,
    elixir,
    name,
    daily,
    deaths,
    pool,
    Object.keys(places).length,
    exportAll().length,
    pending().length,
    bag.total(),
    avatarStamp(),
    eagle.until(),
    missions.load().rev,
  ].join('|');
}
