import { CONFIG } from '../../foundation/config/config';
import { listen } from '../../foundation/events';
import { button, element } from '../../foundation/page/element';
import { loadImage } from '../../foundation/page/loading';
import { t } from '../../foundation/text/strings';
import { enabled as buysItems } from '../../game/bag/prices';
import { player } from '../../game/player/player';
import { refill } from '../../places/card/parts';
import { createWindow, type WindowView } from '../../windows/window';
import { closeOnSignOut } from '../page';
import { buyList } from './buy';
import type { Stall } from './parts';
import { sellList } from './sell';
import './market.css';

const market = createWindow('market-popup');
const purse = element('strong', { id: 'market-purse' });
const image = element('img');
const cover = element('figure', { id: 'market-cover' }, image, element('figcaption', {}, purse));

const LISTS = { buy: buyList, sell: sellList };
type Tab = keyof typeof LISTS;

/** The tab that was open last, until the game is closed. */
let marketTab: Tab = 'buy';

function show(view: Omit<WindowView, 'art' | 'mood'>): AbortSignal {
  const opening = market.open({ ...view, art: cover, mood: 'kek' });
  closeOnSignOut(opening);
  return opening.signal;
}

const focus = (id: string) => document.getElementById(id)?.focus();

const stall: Stall = {
  showPage: (row, title, ...content) => show({ title, content, back: () => showMarketList(row) }),
  showList: showMarketList,
};

const tabId = (tab: Tab) => `market-tab-${tab}`;

function marketTabs(front: Tab): HTMLElement {
  const tab = (name: Tab) =>
    button(t(`market.tab.${name}`), () => turnTo(name), {
      id: tabId(name),
      attributes: { role: 'tab', 'aria-selected': String(name === front) },
    });
  return element(
    'div',
    { class: 'market-tabs', attributes: { role: 'tablist' } },
    tab('buy'),
    buysItems() && tab('sell'),
  );
}

function turnTo(tab: Tab): void {
  if (tab === marketTab) return;
  marketTab = tab;
  showMarketList(tabId(tab));
}

function showMarketList(focused = ''): void {
  const front = buysItems() ? marketTab : 'buy';
  const list = element('div', {}, ...LISTS[front](stall));
  const left = show({ title: t('market.title'), content: [marketTabs(front), list] });
  // A sync may bring the bag from another device meanwhile.
  listen('kestrine:sync', () => refill(list, ...LISTS[front](stall)), left);
  focus(focused);
}

export function openMarket(): void {
  image.alt = t('market.title');
  loadImage(image, CONFIG.market.cover, cover);
  showMarketList();
}

/** Opens the market at the goods for sale, for a player who lacks something. */
export function openForBuying(): void {
  marketTab = 'buy';
  openMarket();
}

player.onCoinsChange((n) => (purse.textContent = t('ui.coinsValue', { n })));
