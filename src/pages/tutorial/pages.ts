import { CONFIG } from '../../foundation/config/config';
import { type Child, element } from '../../foundation/page/element';
import { t, type TextKey } from '../../foundation/text/strings';
import { artIcon, picture } from '../../windows/pictures';
import { land } from './land';

export interface GuidePage {
  title: string;
  text: string;
  /** Illustrates the text with the pictures of the map. */
  art: Element;
  note?: string;
}

const scene = (...content: Child[]): HTMLElement => element('div', { class: 'tut-scene' }, land(), ...content);

const chip = (icon: string, label: TextKey): HTMLElement => element('li', {}, picture(icon), t(label));

/** A large picture over a row of small ones with their names. */
const emblem = (icon: string, chips: HTMLElement[], caption?: string): HTMLElement =>
  scene(
    element('div', { class: 'tut-emblem' }, picture(icon), caption && element('b', {}, caption)),
    element('ul', { class: 'tut-chips' }, ...chips),
  );

const pin = (icon: string, state: string): HTMLElement =>
  element('div', { class: `poi-pin ${state}` }, element('span', { class: 'poi-ring' }), picture(`poi/${icon}.png`));

const marker = (): HTMLElement => picture('marker.png', { class: 'tut-marker' });

const pill = (name: string, ...content: Child[]): HTMLElement =>
  element('span', { class: `tut-pill ${name}` }, ...content);

const spot = (...content: Child[]): HTMLElement => element('div', { class: 'tut-spot' }, ...content);

const row = (...content: Child[]): HTMLElement => element('div', { class: 'tut-row' }, ...content);

function conquest(): GuidePage {
  const { byType, defs } = CONFIG.quests;
  const trials = byType['*'].map((id) => defs[id]);
  return {
    title: t('tut.title1'),
    text: t('tut.text1'),
    art: emblem(
      'win.webp',
      trials.map(({ kind, sign }) => chip(`riddle/small/${sign}.png`, `quest.kind.${kind}`)),
    ),
  };
}

function nearness(): GuidePage {
  const l = CONFIG.elixir.perKm;
  return {
    title: t('tut.title2'),
    text: t('tut.text2', { m: CONFIG.poi.nearMeters, l }),
    art: scene(
      row(
        spot(row(pin('castle', 'near'), marker()), pill('free', t('tut.free'))),
        spot(pin('church', 'far'), pill('', artIcon('elixir'), t('tut.perKm', { l }))),
      ),
    ),
  };
}

const compass = (): GuidePage => ({
  title: t('tut.titleCompass'),
  text: t('tut.textCompass'),
  art: scene(
    row(
      spot(marker(), pill('compass', picture('ui/iranytu-nyil.webp'), t('poi.distanceM', { m: 140 }))),
      pin('kuldetes', 'far'),
    ),
  ),
});

const quest = (): GuidePage => ({
  title: t('tut.titleQuest'),
  text: t('tut.textQuest'),
  art: emblem('poi/kuldetes.png', [
    chip('riddle/small/kard.png', 'tut.chipBattle'),
    chip('poi/treasure.webp', 'tut.chipChest'),
    chip('riddle/small/korona.png', 'tut.chipClaim'),
  ]),
});

function gift(): GuidePage {
  const { coins: n, perPlace: p } = CONFIG.progress.daily;
  return {
    title: t('tut.title3'),
    text: t('tut.text3', { n, p }),
    art: emblem('coin.webp', [chip('mercenary.webp', 'tut.chipGuard'), chip('elixir.webp', 'tut.chipElixir')], `+${n}`),
    note: t('tut.safety'),
  };
}

/** The guide's pages, made anew each time: the numbers are those of the rules in force. */
export const pages = (): GuidePage[] => [
  conquest(),
  nearness(),
  ...(CONFIG.freeCompass.enabled ? [compass()] : []),
  ...(CONFIG.missions.enabled ? [quest()] : []),
  gift(),
];
