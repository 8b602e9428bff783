import { CONFIG } from '../../foundation/config/config';
import { QS } from '../../foundation/config/switches';
import { element } from '../../foundation/page/element';
import { fetchDict, pickLocale } from '../../foundation/text/strings';
import { artIcon } from '../../windows/pictures';
import { createGate } from '../start/gate';
import { showNoStrings } from '../start/refusals';
import { applyDaytime } from '../viewer/look/daypart';
import './legal.css';

export type LegalPage = 'terms' | 'privacy';

interface LegalText {
  title: string;
  intro: string;
  /** Headings, each with its paragraph. */
  parts: Record<string, string>;
}

/** The legal page that the address asks for in place of the game. */
export function wantedLegalPage(): LegalPage | undefined {
  const page = QS.get('legal');
  return page === 'terms' || page === 'privacy' ? page : undefined;
}

/** Shows the game's own terms or privacy notice, for operators who have none of their own. */
export async function showLegalPage(page: LegalPage): Promise<void> {
  const lang = CONFIG.i18n.locales.find((code) => code === QS.get('lang')) ?? pickLocale();
  document.documentElement.lang = lang;
  const texts = (await fetchDict(lang, 'legal/')) as Record<LegalPage, LegalText> | undefined;
  applyDaytime();
  if (!texts) {
    showNoStrings();
    return;
  }
  const { title, intro, parts } = texts[page];
  document.title = `${title} · Kestrine`;
  createGate(
    'legal',
    element('div', { class: 'gate-art' }, artIcon(page)),
    element('h1', { class: 'window-title' }, title),
    element('p', {}, intro),
    ...Object.entries(parts).flatMap(([heading, text]) => [element('h2', {}, heading), element('p', {}, text)]),
  ).show();
}
