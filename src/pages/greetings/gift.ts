import { isLoggedIn, online } from '../../foundation/client/auth';
import { CONFIG } from '../../foundation/config/config';
import { rezeg } from '../../foundation/device/haptics';
import { t } from '../../foundation/text/strings';
import { type DailyGift, player } from '../../game/player/player';
import { playsInCard } from '../../places/card/card';
import { onForeground } from '../../platform/platform';
import { isAskingServer, hasAccountState, settled } from '../../sync/sync';
import { isImportantWindowOpen } from '../../windows/calm';
import { queueWindow } from '../../windows/line';
import { openingChest } from '../../windows/notice/chest';
import { showNotice } from '../../windows/notice/notice';
import { artIcon } from '../../windows/pictures';

const isLast = ({ nap, napok }: DailyGift): boolean => nap === napok;

const sum = ({ n, alap, birtok }: DailyGift): string =>
  birtok > 0 ? t('daily.coinsPlaces', { n, alap, birtok }) : t('daily.coins', { n });

function bonus(gift: DailyGift): string {
  const { nap, raadas: n, szorzo: x } = gift;
  if (isLast(gift)) return t('daily.streakLast', { nap, n, x });
  return n > 0 ? t('daily.streakBonus', { nap, n }) : '';
}

function tomorrow(gift: DailyGift): string {
  const { lastMultiplier: x, step: n } = CONFIG.progress.daily.streak;
  if (isLast(gift)) return t('daily.restart');
  if (gift.nap === gift.napok - 1) return t('daily.tomorrowLast', { x });
  return n > 0 ? t('daily.tomorrow', { n }) : '';
}

const streakLines = (gift: DailyGift): string[] => [
  bonus(gift),
  gift.lada > 0 ? t('daily.chest', { n: gift.lada }) : '',
  tomorrow(gift),
];

function dailyGift(): void {
  const gift = player.claimDaily();
  if (gift.n === 0) return;
  const { nap, napok } = gift;
  const hasStreak = napok > 0;
  const hasChest = hasStreak && isLast(gift);
  rezeg('jutalom');
  showNotice({
    art: hasChest ? openingChest() : artIcon('coin'),
    title: t(hasChest ? 'daily.chestTitle' : 'daily.title'),
    lines: [sum(gift), ...(hasStreak ? streakLines(gift) : [])],
    sorozat: { nap, napok },
    keepPoi: true,
  });
}

/**
 * Whether this device knows what the player did on other devices, such as taking this gift. The gift doesn't wait for a
 * server that is out of reach, except during a request: the server may be back.
 */
const isUpToDate = () => hasAccountState() && !isAskingServer() && (settled() || !online());

/** Greets a player who comes to the game, or comes back to it, with the gift of that day. */
export function wireDailyGift(): void {
  let came = Date.now();
  onForeground(() => (came = Date.now()));
  queueWindow('gift', {
    // Midnight alone brings no gift: it would interrupt a player who hasn't been away.
    waits: () => isLoggedIn() && isUpToDate() && player.hasDailyGift(came),
    ready: () => !isImportantWindowOpen() && !playsInCard(),
    open: dailyGift,
  });
}
