/*
 * Offers a picture riddle in several difficulties and, once one is chosen, runs it against a
 * clock. The choice page and the riddle use the same symbol count, and the chosen level sets how
 * many of those symbols stay pictures. After that the trial ends in `win` or `lose`: the keypad's
 * answer leads to either, the clock running out only to `lose`. Both go through `decide` first,
 * which halts the clock and the keypad before a result appears.
 */
import { CONFIG } from '../../foundation/config/config';
import { wantsLessMotion } from '../../foundation/device/effects';
import { button, element } from '../../foundation/page/element';
import { inheritFocus } from '../../foundation/page/focus';
import { t } from '../../foundation/text/strings';
import { harder, player } from '../../game/player/player';
import type { CardContext } from '../../places/card/screen';
import type { TrialAt, TrialScreen } from '../../quests/catalogue';
import { quizTimer } from '../../quests/clock';
import { winTrial } from '../../quests/finish';
import { takePenalty } from '../../quests/loss';
import { noteQuizStart } from '../../quests/quota';
import { resultView } from '../../quests/result';
import { noticeLegend } from '../../windows/notice/legend';
import { riddleRow } from './board';
import { keypad } from './keypad';
import { riddleLegend } from './legend';
import { riddleLevels, type RiddleLevel } from './levels';
import { makeRiddle, simplify, symbolsFor, type Terms } from './riddle';
import '../../quests/frame/broad.css';
import './riddle.css';

/** How long the solved riddle takes to glide to its place beside the result. */
const GLIDE_MS = 300;

/** Pictures and numbers that stand for a level, as many of each as its riddle has. */
const SAMPLE = ['kard', 'korona', 'hold', 'kulcs'] as const;
/**
 * With 2 hidden of 3 this gives two pictures and then 3 + 2 * 2 = 7. The list has no operators, so
 * it is only for showing and can't be evaluated.
 */
const sampleOf = (hidden: number, n: number): Terms =>
  Array.from({ length: n }, (_, i) => (i < hidden ? (SAMPLE[i % SAMPLE.length] ?? 'kard') : 3 + 2 * i));

/** First the player chooses a difficulty. Until then nothing counts, and the player may go back. */
export const renderRiddle: TrialScreen = (host, card, trial) => {
  // The count is read once, so the samples, the levels on offer and the riddle that is made later
  // all agree on it.
  const n = symbolsFor(player.level, CONFIG.quests.riddle.levels);
  const choice = (level: RiddleLevel) =>
    button(
      [
        element(
          'span',
          { class: 'riddle-sample', attributes: { 'aria-hidden': 'true' } },
          ...riddleRow(sampleOf(level.hidden, n)),
        ),
        element('strong', {}, t(`riddle.level.${level.id}`)),
        element('span', {}, t('riddle.levelDesc', { n: level.hidden })),
        element('small', {}, t('mission.reward', { coins: level.coins, xp: level.xp })),
      ],
      () => runRiddle(host, card, trial, level, n),
      { class: 'riddle-level sheet-choice' },
    );
  host.append(
    element('p', {}, t('riddle.chooseHint')),
    element('div', { class: 'riddle-levels broad' }, ...riddleLevels(n).map(choice)),
  );
};

/**
 * Replaces the choice page with the riddle and wires up its endings. Clock, keypad and page are
 * built first; the functions below share them.
 */
function runRiddle(host: HTMLElement, card: CardContext, { place }: TrialAt, level: RiddleLevel, n: number): void {
  const { run } = card;
  const { riddle: settings } = CONFIG.quests;
  // `n` comes after the settings, so it wins over an `n` among them. With 3 symbols and 2 hidden,
  // the third equation is dropped and the third symbol becomes its number in the question. The
  // answer stays the same.
  const riddle = simplify(makeRiddle({ ...settings, n }), level.hidden);
  // `makeRiddle` can throw, so the start is noted only once there is a riddle to play.
  noteQuizStart(place, 'riddle');
  const { answer } = riddle;
  const name = t(`riddle.level.${level.id}`);
  const tag = t('riddle.levelTag', { szint: name });
  // `lose` can be named here because function declarations are hoisted, but it uses `keys` and
  // `page`, which are set further down. The clock may therefore run out only after this function
  // has finished.
  const clock = quizTimer(run, harder('riddleSeconds', settings.seconds), () => lose('⌛', 'riddle.timeout'), {
    mmss: true,
  });
  const right = element('output', { class: 'riddle-answer', attributes: { 'aria-label': t('riddle.answer') } });
  // A tabindex of -1 lets a script focus the question without adding it to the Tab order.
  const question = element(
    'p',
    { class: 'question', attributes: { tabindex: -1 } },
    ...riddleRow(riddle.question),
    ' = ',
    right,
  );
  const rows = riddle.equations.map(({ terms, result }) => element('p', {}, ...riddleRow(terms), ` = ${result}`));
  const board = element('div', { class: 'riddle-board' }, ...rows, question);
  const keys = keypad(run.signal, right, (given) => (given === answer ? win() : lose('✕', 'riddle.wrong')));
  const page = element(
    'div',
    { class: 'riddle broad' },
    element(
      'div',
      { class: 'riddle-head' },
      clock.node,
      element('p', {}, element('strong', {}, name), ' ', t('riddle.intro', { min: settings.min, max: settings.max })),
    ),
    board,
    riddle.mixed && element('p', { class: 'riddle-order' }, t('riddle.order')),
    keys.node,
  );
  // This also removes the difficulty buttons, so a second riddle can't be started from them.
  host.replaceChildren(page);
  run.lock('trial');
  inheritFocus(question);

  // Ends play for both outcomes, and releases the lock that was taken when the riddle appeared.
  function decide(solved: boolean): void {
    clock.stop();
    run.unlock();
    keys.end();
    question.classList.add(solved ? 'solved' : 'missed');
  }

  function win(): void {
    // The position must be measured before `winTrial` changes the page, or the glide would have no
    // starting point.
    const { top } = question.getBoundingClientRect();
    decide(true);
    right.textContent = String(answer);
    // The board shows the solution.
    const picture = noticeLegend({ ...riddleLegend(riddle), solution: undefined });
    const gain = { coins: level.coins, xp: level.xp, head: t('riddle.solved', { n: answer }), picture, more: [tag] };
    winTrial(page, card, place, { ...gain, what: { kind: 'riddle', quiz: t('quest.riddle') } })();
    if (wantsLessMotion()) return;
    // The player looks at the board, so it glides. The microtask follows the one that scrolls the result into view.
    queueMicrotask(() => {
      // If the question stood at 400 and is now at 150, `way` is 250: the board starts 250 pixels
      // lower, where the player last saw it, and glides to 0.
      const way = top - question.getBoundingClientRect().top;
      board.animate({ translate: [`0 ${way}px`, '0'] }, { duration: GLIDE_MS, easing: 'ease-out' });
    });
  }

  function lose(mark: '✕' | '⌛', title: 'riddle.wrong' | 'riddle.timeout'): void {
    decide(false);
    const legend = riddleLegend(riddle);
    const note = element('p', {}, t(`${title}Note`, { n: answer }));
    page.append(resultView(card, mark, t(title), element('p', {}, tag), note, noticeLegend(legend)));
    // The notice closes the card with the board, so it repeats the solution.
    takePenalty(t(title), [tag, t('riddle.answerWas', { n: answer })], legend)();
  }
}
