import { largePicture } from '../../activities/foraging/picture';
import { t } from '../../foundation/text/strings';
import { itemName } from '../../game/bag/inventory';
import { tourRestLeft } from '../../game/missions/tours';
import type { TourDone } from '../../game/missions/tourwalk';
import { queueWindow } from '../../windows/line';
import { showNotice } from '../../windows/notice/notice';
import { picture } from '../../windows/pictures';

export const tourArt = (): HTMLImageElement => picture('poi/tour.png');

/** The windows of finished tours that still have to open. */
const waiting: (() => void)[] = [];

function tellWalk({ dist, got, total: coins, xp }: TourDone, total: number): void {
  const rest = tourRestLeft();
  showNotice({
    art: tourArt(),
    title: t('tour.doneTitle'),
    lines: [
      t('tour.doneLine', { dist, got, total }),
      t('tour.doneReward', { coins, xp }),
      rest > 0 ? t('tour.restNote', { n: rest }) : '',
    ],
  });
}

function tellGift(gift: NonNullable<TourDone['gift']>): void {
  showNotice({
    art: largePicture(gift),
    title: t('tour.giftTitle'),
    lines: [t('tour.giftLine', { item: itemName(gift) })],
    parazs: 'kek',
  });
}

/** Queues the windows about a finished tour; `stops` is the number of its stops. */
export function tellDone(done: TourDone, stops: number): void {
  const { gift } = done;
  waiting.push(() => tellWalk(done, stops));
  if (gift) waiting.push(() => tellGift(gift));
}

export const wireTourWindows = (): void =>
  queueWindow('tour', {
    waits: () => waiting.length > 0,
    open: () => waiting.shift()?.(),
    forget: () => void waiting.splice(0),
  });
