import { CONFIG } from '../../foundation/config/config';
import { element, fill } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import type { ActiveMission } from '../../game/missions/state';
import type { CardContext } from '../../places/card/screen';
import type { BoardKind } from '../../places/made/boards';
import { missionGame } from '../../quests/catalogue';
import { showEnding, decideGame } from '../tavern/ending';
import { savedGame } from '../tavern/saved';
import { layTable } from '../tavern/table';
import { cardPicture, handRow, SZIN_JEL } from './hand';
import { type Card, lapKodbol, piros } from './kartya';
import { CardStage } from './kartya3d';
import { felso, type MakaoState, type Side, szabaly, uj } from './makao';
import { readState } from './read';
import { dealCards, type MakaoGame, resumeGame } from './scenes';
import { myTurn, theirTurn } from './turns';
import './makao.css';

const saved = savedGame<{ st: MakaoState }>('makao', ({ st }) => {
  const state = readState(st);
  return state && { st: state };
});

/** The value of every random number in a game whose cards are fixed for a test. */
const FIXED = 0.01;

function renderMakao(host: HTMLElement, card: CardContext, mission: ActiveMission, at: BoardKind): void {
  const { makao } = CONFIG.enemies;
  const rules = szabaly(makao);
  const random = makao.forcedCards ? () => FIXED : Math.random;
  const begun = saved.of(mission)?.st;
  const forced = (makao.forcedCards ?? []).flatMap((code) => lapKodbol(code) ?? []);
  const st = begun ? structuredClone(begun) : uj(rules, random, forced);

  const badge = element('strong', { class: 'makao-badge' });
  const counts = { en: element('span'), ellen: element('span') };
  const side = (who: Side, name: string) => element('div', {}, element('strong', {}, name), counts[who]);
  const score = element('div', {}, side('en', t('mk.you')), badge, side('ellen', t('mk.opponent')));
  const hand = handRow();
  hand.load(st.en);
  const place = t(`dice.at.${at}`);
  const texts = {
    intro: begun ? t('mk.introResume', { at: place }) : t('mk.intro', { at: place, n: rules.lap }),
    howTo: t('mk.howto'),
    start: t(begun ? 'mk.continue' : 'mk.start'),
  };
  const table = layTable(host, card, { score, board: hand.node, texts }, (...given) => {
    const stage = new CardStage(...given);
    stage.elore([...st.en, ...st.ellen, ...st.dobott.slice(-1)]);
    if (begun) stage.allit(st);
    return stage;
  });
  // The card to play on, for players who don't see the stage. Where there is a stage, it covers this picture.
  const top = element('div', { class: 'top-card' });
  let lying: Card | undefined;
  table.box.prepend(top);
  if (begun) paintScore();

  function paintScore(): void {
    for (const who of ['en', 'ellen'] as const) {
      counts[who].textContent = t('mk.cards', { n: st[who].length });
      counts[who].parentElement?.classList.toggle('turn', !st.vege && st.kov === who);
    }
    if (st.vege) badge.textContent = '';
    else if (st.buntetes > 0) badge.textContent = t('mk.penaltyBadge', { n: st.buntetes });
    else badge.textContent = st.kertSzin ? t('mk.wantBadge', { jel: SZIN_JEL[st.kertSzin] }) : '';
    badge.classList.toggle('red', st.buntetes === 0 && st.kertSzin !== null && piros(st.kertSzin));
  }

  const game: MakaoGame = {
    table,
    st,
    rules,
    random,
    hand,
    paint({ hidden = 0, ...view } = {}) {
      paintScore();
      const played = felso(st);
      // In some browsers, replacing a picture with the same one would make it blink.
      if (played && played !== lying) fill(top, cardPicture((lying = played)));
      hand.show(st.en.slice(0, st.en.length - hidden), view);
    },
    save: () => saved.keep(mission, { st }),
  };

  function end(): boolean {
    const won = st.vege === 'en';
    const note = won ? t('mk.wonNote', { n: st.ellen.length }) : t('mk.lostNote', { n: st.en.length });
    decideGame(table, { kind: 'makao', mission, won, note, forget: saved.clear });
    return won;
  }

  async function play(): Promise<void> {
    await table.sitDown();
    paintScore();
    await (begun ? resumeGame(game) : dealCards(game));
    game.save();
    while (!st.vege) await (st.kov === 'en' ? myTurn(game) : theirTurn(game));
    game.paint();
    const won = end();
    showEnding(table, won, t(won ? 'mk.won' : 'mk.lost'));
  }

  if (st.vege) {
    end();
    table.showResult();
  } else void play();
}

export const makaoGame = missionGame('mk.title', renderMakao);
