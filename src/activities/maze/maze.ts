import { CONFIG } from '../../foundation/config/config';
import { t } from '../../foundation/text/strings';
import { add, forageCatalog, itemName } from '../../game/bag/inventory';
import { poiKey } from '../../game/chronicle/key';
import { add as addMessage } from '../../game/inbox/messages';
import { player } from '../../game/player/player';
import type { CardScreen } from '../../places/card/screen';
import type { MapPlace } from '../../places/types';
import { push } from '../../sync/sync';
import type { DailyActivity } from '../daily/bar';
import {
  allapot,
  fajta,
  faklyaIdo,
  fizetMeg,
  jegyezBukas,
  jegyezKesz,
  jutalom,
  labirintus,
  mag,
  type MazeReward,
} from './labirintus';
import { mazeScreen } from './mazescreen';

const kindAt = ({ type }: MapPlace) => fajta(type) ?? 'sirbolt';

/** A run in today's maze under the place. What is won counts for the day on which the torch was lit. */
function startRun(place: MapPlace): CardScreen {
  const kind = kindAt(place);
  const key = poiKey(place);
  const { level } = player;
  const seed = mag(key);
  const maze = labirintus(key, level);
  let litAt = 0;
  return mazeScreen({
    L: maze,
    fajta: kind,
    ido: faklyaIdo(maze, level),
    introKey: place.type === 'chapel' ? 'maze.intro.chapel' : `maze.intro.${kind}`,
    szunet: CONFIG.maze.retryMin,
    onStart() {
      litAt = Date.now();
      jegyezBukas(key, litAt);
    },
    onEnd({ won, maradek }) {
      const lines = won
        ? takeChest(place, jutalom(seed, level, maradek), seed, litAt)
        : [t(`maze.lostNote.${kind}`), t('maze.retry', { n: CONFIG.maze.retryMin })];
      void push();
      return lines;
    },
  });
}

/** Pays for the chest and gives in words what it held. */
function takeChest(place: MapPlace, reward: MazeReward, seed: number, litAt: number): string[] {
  const { coins, bonus, xp, targy } = reward;
  const kind = kindAt(place);
  const paid = fizetMeg(litAt);
  jegyezKesz(poiKey(place), paid, litAt);
  const lines = [t(`maze.wonNote.${kind}`)];
  if (paid) {
    const n = coins + bonus;
    player.addCoins(n);
    const { lon, lat } = place;
    addMessage(`msg.maze.${kind}`, { n }, { kind: 'good', lon, lat });
    lines.push(bonus > 0 ? t('maze.rewardBonus', { n, b: bonus, xp }) : t('maze.reward', { n, xp }));
  } else lines.push(t('maze.rewardXp', { xp }), t('maze.capped', { n: CONFIG.maze.dailyPaid }));
  player.addXp(xp, 'maze');
  const items = forageCatalog();
  const item = items[seed % items.length];
  if (paid && targy && item && add(item) > 0) lines.push(t('maze.gift', { item: itemName(item) }));
  return lines;
}

/** An entrance that is closed after a failure shows nothing: the run told how long that lasts. */
export const maze: DailyActivity = {
  id: 'labirintus',
  at: (place) => fajta(place.type) !== null && allapot(poiKey(place)).allapot !== 'zarva',
  icon: 'icons/riddle/small/faklya.png',
  enter: 'maze.enter',
  remoteAsk: (place) => `maze.remoteAsk.${kindAt(place)}`,
  hindrance: (place) => (allapot(poiKey(place)).allapot === 'kesz' ? t(`maze.done.${kindAt(place)}`) : undefined),
  screen: startRun,
};
