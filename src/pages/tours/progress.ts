import { rezeg } from '../../foundation/device/haptics';
import { announce } from '../../foundation/events';
import { t } from '../../foundation/text/strings';
import { add as addMessage } from '../../game/inbox/messages';
import { tour, tourStep } from '../../game/missions/tours';
import type { ReachedCheckpoint, TourDone, TourStepResult } from '../../game/missions/tourwalk';
import type { GeoPoint } from '../../map/earth/geo';
import { sfx } from '../../stages/sound/audio';
import { push } from '../../sync/sync';
import { flash } from '../../windows/status';
import { tellDone } from './finished';

function stopLine({ i, coins: n, fast }: ReachedCheckpoint, total: number): string {
  const stop = { i: i + 1, total };
  const line = n > 0 ? t('tour.reached', { ...stop, n }) : t('tour.reachedNo', stop);
  return fast ? `${line} · ${t('tour.tooFast')}` : line;
}

const news = ({ started, reached, missed }: TourStepResult, total: number): string[] => [
  ...(started ? [t('tour.started')] : []),
  ...reached.filter(({ end }) => !end).map((stop) => stopLine(stop, total)),
  ...(missed > 0 ? [t('tour.missed', { n: missed })] : []),
];

function finish(done: TourDone, stops: number): void {
  rezeg('gyozelem');
  announce('kestrine:misszio', { esemeny: 'tour' });
  addMessage('msg.tour', { dist: done.dist }, { kind: 'good' });
  tellDone(done, stops);
}

/** Advances the taken tour to the player's position, and tells what was reached. */
export function turaLepes({ lon, lat }: GeoPoint): void {
  const stops = tour()?.cps.length ?? 0;
  const step = tourStep(lon, lat);
  if (!step) return;
  flash(news(step, stops).join(' · '));
  if (step.reached.length > 0) sfx('pickup');
  if (step.done) finish(step.done, stops);
  else rezeg('jutalom');
  void push();
}
