import { seasonFor } from '../../../foundation/client/gamestate';
import { QS } from '../../../foundation/config/switches';
import { element } from '../../../foundation/page/element';
import { evszak, temaFajl } from '../../../map/earth/evszak';
import { weatherCountry } from '../../../map/weather/now';
import { viewer } from '../../../view/live';
import { isShown } from '../../../windows/calm';
import { applyDaytime } from './daypart';

interface Polling {
  everyMs: number;
  withinMs: number;
  /** The sheet counts as loaded once it has this many rules. */
  rules: number;
}

const AT_START: Polling = { everyMs: 50, withinMs: 3000, rules: 0 };
const LATE: Polling = { everyMs: 500, withinMs: 30_000, rules: 1 };
const SWAP: Polling = { everyMs: 50, withinMs: 10_000, rules: 1 };

const ID = 'theme-css';

let swapping = false;

const themeLink = () => document.querySelector<HTMLLinkElement>(`#${ID}`);

/** The season to show now. */
export function kertEvszak(): string | null {
  const country = weatherCountry();
  return evszak({ country, forced: QS.get('season'), override: seasonFor(country) });
}

const noteSeason = (season: string | null) => void (document.documentElement.dataset.evszak = season ?? '');

/** Reading the rules of a sheet that is still loading fails. */
function isThere({ sheet, href }: HTMLLinkElement, rules: number): boolean {
  try {
    return sheet?.href === href && sheet.cssRules.length >= rules;
  } catch {
    return false;
  }
}

/** How the loading of a link's sheet ends. Some web views fire no `load` event, so the sheet is polled, too. */
async function arrival(link: HTMLLinkElement, { everyMs, withinMs, rules }: Polling) {
  const over = new AbortController();
  const { signal } = over;
  const end = await new Promise<'loaded' | 'failed' | 'late'>((resolve) => {
    link.addEventListener('load', () => resolve('loaded'), { signal });
    link.addEventListener('error', () => resolve('failed'), { signal });
    const poll = setInterval(() => isThere(link, rules) && resolve('loaded'), everyMs);
    const limit = setTimeout(() => resolve('late'), withinMs);
    signal.addEventListener('abort', () => {
      clearInterval(poll);
      clearTimeout(limit);
    });
  });
  over.abort();
  if (end === 'failed') console.warn('téma nem tölthető be:', link.getAttribute('href'));
  return end;
}

/** Gives the page the season's style sheet at the start. Resolves when it has loaded, has failed or takes too long. */
export async function applyStyleTheme(): Promise<void> {
  const season = kertEvszak();
  const wanted = temaFajl(season);
  noteSeason(season);
  const link = themeLink();
  const shown = link?.getAttribute('href');
  if (!link || !shown || !wanted || shown === wanted) return;
  link.setAttribute('href', wanted);
  const end = await arrival(link, AT_START);
  // Once the game runs, it asks for the season's sheet again.
  if (end === 'failed') link.setAttribute('href', shown);
  if (end !== 'late') return;
  console.warn('téma: nem jött betöltés-esemény, megyünk tovább:', wanted);
  void kesoTema(link);
}

/**
 * Repaints the map once a late sheet has loaded, since the map has taken its colours from the page without that sheet.
 */
async function kesoTema(link: HTMLLinkElement): Promise<void> {
  if ((await arrival(link, LATE)) === 'loaded') viewer()?.tiles.repaint();
}

/** Changes the sheet of the running game when the season asks for another one. Never under an open place card. */
export async function temaIgazit(): Promise<void> {
  const season = kertEvszak();
  const wanted = temaFajl(season);
  const link = themeLink();
  if (!viewer() || swapping || !link || !wanted || link.getAttribute('href') === wanted) return;
  if (isShown('poi-popup')) return;
  swapping = true;
  const swapped = await stiluslapCsere(link, wanted);
  swapping = false;
  if (!swapped) return;
  noteSeason(season);
  applyDaytime(true);
  viewer()?.tiles.repaint();
}

/** The old sheet goes when the new one is there, so that the page is never without styles. */
async function stiluslapCsere(old: HTMLLinkElement, wanted: string): Promise<boolean> {
  const next = element('link', { attributes: { rel: 'stylesheet', href: wanted } });
  old.after(next);
  if ((await arrival(next, SWAP)) !== 'loaded') {
    next.remove();
    return false;
  }
  old.remove();
  next.id = ID;
  return true;
}
