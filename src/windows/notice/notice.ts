import { listen } from '../../foundation/events';
import { button, element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { holdWindowsDuring } from '../calm';
import { doors, type MapPoint } from '../doors';
import { artIcon } from '../pictures';
import { createWindow, type Mood } from '../window';
import { noticeLegend, type RiddleLegend } from './legend';
import { noticeStreak, type StreakProgress } from './streak';
import './notice.css';

/** The name of each icon's picture, for `artIcon`. */
export const NOTICE_ART = {
  guard: 'mercenary',
  win: 'win',
  defeat: 'loose',
  locked: 'lock',
  warning: 'warning',
  elixir: 'elixir',
  coin: 'coin',
  fail: 'loose',
} as const;

export interface NoticeAction {
  label: string;
  run: () => void;
  /** Opens a window from which the player comes back to the place card. */
  returnsToCard?: boolean;
}

export interface NoticeOptions {
  /** The caller's own picture, in place of the icon's. */
  art?: Element;
  icon?: keyof typeof NOTICE_ART;
  kind?: 'good' | 'bad';
  title?: string;
  /** A paragraph each. */
  lines?: string[];
  legend?: RiddleLegend;
  /** The days of the daily gift. */
  sorozat?: StreakProgress;
  okLabel?: string;
  /** Runs when the player presses the closing button, not when the notice closes in another way. */
  onOk?: () => void;
  /** Only the notice's own buttons close it. */
  onlyOk?: boolean;
  action?: NoticeAction;
  /** The place card stays open behind the notice. */
  keepPoi?: boolean;
  /** The colour of the embers that rise over the notice; by default it follows from `kind`. */
  parazs?: Mood;
}

/** The notice of a trial's outcome, announced by an event. It may lead to a place on the map. */
export interface TrialNotice extends NoticeOptions {
  /** The place that was lost. */
  at?: Partial<MapPoint>;
  /** The place that was just won: its pin celebrates first. */
  unnep?: MapPoint;
}

declare module '../../foundation/events' {
  interface AppEvents {
    'kestrine:notice': TrialNotice;
  }
}

const notice = createWindow('notice-popup', { layer: 1, cross: false });

function closePlaceCard(): void {
  if (!doors.placeCard?.locked()) doors.placeCard?.close();
}

/** Shows a message that the player has to close, in place of an open one. Returns the function that closes it. */
export function showNotice(options: NoticeOptions = {}): () => void {
  const { kind = 'good', action, keepPoi = false, sorozat, legend } = options;
  if (!keepPoi) closePlaceCard();

  /** A button that closes the notice before it calls `go`, which may open the next notice. */
  const closingButton = (id: string, label: string, isMain: boolean, go?: () => void) =>
    button(
      label,
      () => {
        opening.close();
        go?.();
      },
      { id: `notice-${id}`, class: isMain ? 'main-button' : '' },
    );
  const act = () => {
    if (keepPoi && !action?.returnsToCard) closePlaceCard();
    action?.run();
  };
  const lines = (options.lines ?? []).filter(Boolean).map((line) => element('p', {}, line));

  notice.block.classList.toggle('bad', kind === 'bad');
  const opening = notice.open({
    art: options.art ?? artIcon(NOTICE_ART[options.icon ?? 'win'] ?? NOTICE_ART.win),
    title: options.title ?? '',
    content: [
      element(
        'div',
        { id: 'notice-lines' },
        ...lines,
        legend && noticeLegend(legend),
        sorozat && noticeStreak(sorozat),
      ),
      element(
        'div',
        { class: 'buttons' },
        action && closingButton('action', action.label, true, act),
        closingButton('ok', options.okLabel || t('quest.noticeOk'), !action, options.onOk),
      ),
    ],
    mood: options.parazs ?? (kind === 'bad' ? 'piros' : 'zold'),
  });
  opening.lock(options.onlyOk ?? false);
  return opening.close;
}

/** Tells of a technical problem, in translated texts only. The place card stays: the journey may have cost elixir. */
export const techNotice = (title: string, lines: string[], action?: NoticeAction): (() => void) =>
  showNotice({ icon: 'warning', kind: 'bad', keepPoi: true, title, lines, action });

/** A button that reloads the page, for when a part of it can't recover. */
export const reloadAction = (): NoticeAction => ({ label: t('err.reload'), run: () => location.reload() });

async function showTrialNotice({ at, unnep, ...told }: TrialNotice): Promise<void> {
  const { showOnMap, celebrateClaim } = doors;
  const { lon, lat } = at ?? {};
  if (!told.action && showOnMap && lon !== undefined && lat !== undefined) {
    told.action = { label: t('msg.show'), run: () => showOnMap(lon, lat) };
  }
  if (unnep && celebrateClaim) {
    // A celebration that fails doesn't keep the news back.
    await holdWindowsDuring(celebrateClaim(unnep));
    // The celebration has closed the place card. One that is open by now shows another place, and stays.
    told.keepPoi = true;
  }
  showNotice(told);
}

/** Shows what the trials announce from now on. */
export const wireNotice = (): void => listen('kestrine:notice', (told) => void showTrialNotice(told));
