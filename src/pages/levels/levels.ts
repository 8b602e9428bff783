import { CONFIG } from '../../foundation/config/config';
import { type Child, element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { ownedPlaces, player, rankKey, requireFor, xpForLevel } from '../../game/player/player';
import { artIcon } from '../../windows/pictures';
import { showPage } from '../page';
import { rankName, xpBar, xpText } from '../profile/progress';
import { missingText } from './missing';
import { perks } from './perks';
import './levels.css';

const { level: ladder, bonus, ranks } = CONFIG.progress;

const rankHead = (key: string): HTMLElement => artIcon(`ranks/${key.replace('rank.', '')}`, 'rank-head');

const DOT = ' · ';

const need = (text: string, has: boolean): Child =>
  has ? text : element('strong', { class: 'lacking' }, artIcon('lock'), text);

/** What a level asks for. What it shares with the level before isn't repeated. */
function conditions(level: number): Child[] {
  const { owned, coins } = requireFor(level);
  const before = requireFor(level - 1);
  return [
    level > 1 && t('levels.needXp', { n: xpForLevel(level) }),
    owned !== before.owned && need(t('levels.needOwned', { n: owned }), ownedPlaces() >= owned),
    coins !== before.coins && need(t('levels.needCoins', { n: coins }), player.coins >= coins),
  ].filter(Boolean);
}

const rankRow = ({ key, from }: (typeof ranks)[number]): HTMLElement =>
  element(
    'tr',
    { class: 'chapter' },
    element(
      'th',
      { attributes: { colspan: 3, scope: 'colgroup' } },
      element(
        'div',
        {},
        rankHead(key),
        element('strong', {}, t(key)),
        element('span', {}, t('levels.fromLevel', { level: from })),
      ),
    ),
  );

function levelRow(level: number): HTMLElement {
  const { owned, coins } = requireFor(level);
  const isShort = ownedPlaces() < owned || player.coins < coins;
  const isCurrent = level === player.level;
  return element(
    'tr',
    { class: isShort ? 'short' : '', attributes: { 'aria-current': isCurrent && 'true' } },
    element('td', {}, rankHead(rankKey(level))),
    element('th', { attributes: { scope: 'row' } }, String(level)),
    element(
      'td',
      {},
      element('div', {}, ...conditions(level).flatMap((part, i) => (i > 0 ? [DOT, part] : [part]))),
      element('div', { class: 'perks' }, perks(level).join(DOT)),
    ),
  );
}

function table(): HTMLElement {
  const levels = Array.from({ length: ladder.max }, (_, i) => i + 1);
  const rows = levels.flatMap((level) => {
    const rank = ranks.find(({ from }) => from === level);
    return rank ? [rankRow(rank), levelRow(level)] : [levelRow(level)];
  });
  const col = { attributes: { scope: 'col' } };
  const heads = element(
    'tr',
    {},
    element('td'),
    element('th', col, t('levels.colLevel')),
    element('th', col, t('levels.colNeed'), element('div', { class: 'perks' }, t('levels.colPerk'))),
  );
  return element('table', { class: 'levels' }, element('thead', {}, heads), element('tbody', {}, ...rows));
}

/** Every level, with what it asks for and what it grants. */
export function showLevels(): void {
  const { level, rank, progress } = player;
  const isBlocked = progress.byXp > level;
  showPage(
    t('levels.title'),
    element(
      'div',
      { class: 'levels-now' },
      rankHead(rank),
      element(
        'div',
        {},
        element('strong', {}, rankName()),
        DOT,
        element('span', {}, t('levels.current', { level })),
        xpBar(),
        element('p', {}, progress.next > 0 ? xpText() : t('levels.top')),
      ),
    ),
    isBlocked && element('p', { class: 'lacking' }, t('levels.blocked', { what: missingText(level + 1) })),
    element('p', {}, t('levels.every', { hp: bonus.hpPerLevel })),
    table(),
    element('p', {}, t('levels.hint')),
  );
  document.querySelector('.levels [aria-current]')?.scrollIntoView({ block: 'center' });
}
