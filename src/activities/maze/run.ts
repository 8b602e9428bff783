import { CONFIG } from '../../foundation/config/config';
import { t } from '../../foundation/text/strings';
import { add, itemName } from '../../game/bag/inventory';
import { poiKey } from '../../game/chronicle/key';
import { add as addMessage } from '../../game/inbox/messages';
import { player } from '../../game/player/player';
import type { CardScreen } from '../../places/card/screen';
import type { MapPlace } from '../../places/types';
import { levelLines } from '../../quests/win';
import { push } from '../../sync/sync';
import {
  chestItem,
  faklyaIdo,
  fizetMeg,
  jegyezBukas,
  jegyezKesz,
  jutalom,
  kindAt,
  labirintus,
  mag,
  type MazeReward,
} from './labirintus';
import { mazeScreen } from './mazescreen';

/** A run in today's maze under the place. What is won counts for the day on which the torch was lit. */
export function mazeRunScreen(place: MapPlace): CardScreen {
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

/** Gives the player what the chest holds, and returns the lines that describe it. */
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
  const gained = player.addXp(xp, 'maze');
  const item = paid && targy && chestItem(seed);
  if (item && add(item) > 0) lines.push(t('maze.gift', { item: itemName(item) }));
  return [...lines, ...levelLines(gained)];
}
