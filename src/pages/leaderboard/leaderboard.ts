import { leaderboard } from '../../foundation/client/api';
import { leaderboardOn, noteLeaderboard } from '../../foundation/client/gamestate';
import type { LeaderboardAnswer, LeaderboardRow } from '../../foundation/client/wire';
import { countryName } from '../../foundation/config/helpers';
import { type Child, element, fill } from '../../foundation/page/element';
import { pager } from '../../foundation/page/paging';
import { t, type TextKey } from '../../foundation/text/strings';
import { ittOrszag } from '../../maps/here';
import { countryAt } from '../../maps/openmaps';
import { viewer } from '../../view/live';
import { showPage } from '../page';
import './leaderboard.css';

const PAGE = 50;

const line = (key: TextKey): HTMLElement => element('p', {}, t(key));

/** The country that the player is in; before the first position, the country in view. */
async function countryHere(): Promise<string | null | undefined> {
  const view = viewer()?.cam.center();
  return ittOrszag() ?? (view && countryAt(view.lon, view.lat));
}

const entry = ({ rank, name, n }: LeaderboardRow, isMe: boolean): HTMLElement =>
  element(
    'li',
    { class: isMe ? 'me' : '', attributes: { 'data-place': rank } },
    element('b', {}, `${rank}.`),
    element('span', {}, name, isMe && ` ${t('rank.you')}`),
    element('strong', {}, String(n)),
  );

const list = (...entries: HTMLElement[]): HTMLElement => element('ol', { class: 'ranking' }, ...entries);

function topList(rows: readonly LeaderboardRow[]): HTMLElement {
  const host = element('div', { class: 'ranking-top' });
  pager(host, {
    rows,
    page: PAGE,
    growsOnScroll: true,
    empty: t('rank.empty'),
    render: (some, box) => box.append(list(...some.map((row) => entry(row, row.me === true)))),
  });
  return host;
}

/** The player's own rank, if the top list doesn't contain it. */
function ownPlace({ top, me }: LeaderboardAnswer): Child[] {
  if (!me) return [top.length > 0 && line('rank.meNone')];
  if (top.some((row) => row.me)) return [];
  return [element('p', { class: 'ranking-gap' }, '⋯'), list(entry(me, true))];
}

async function content(): Promise<Child[]> {
  const country = await countryHere();
  if (!country) return [line(leaderboardOn() ? 'rank.noCountry' : 'rank.disabled')];
  const answer = await leaderboard(country);
  if (!answer || 'nemKesz' in answer) {
    if (!leaderboardOn(country)) return [line('rank.disabled')];
    return [line(answer ? 'rank.notReady' : 'rank.offline')];
  }
  noteLeaderboard(country, !answer.disabled);
  if (answer.disabled) return [line('rank.disabled')];
  const { players, places, top } = answer;
  return [
    element('p', { class: 'ranking-land' }, countryName(country)),
    element('p', {}, `${t('rank.sub')} · ${t('rank.stats', { players, places })}`),
    topList(top),
    ...ownPlace(answer),
    line('rank.hint'),
  ];
}

/** The players who hold the most places in this player's country. */
export async function showLeaderboard(): Promise<void> {
  // If the player leaves before the answer comes, it fills an element that is no longer on the page.
  const page = element('div', { attributes: { 'aria-live': 'polite' } }, line('rank.loading'));
  showPage(t('rank.title'), page);
  fill(page, ...(await content()));
}
