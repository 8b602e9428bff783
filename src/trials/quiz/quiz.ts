import { CONFIG, type QuizQuestion } from '../../foundation/config/config';
import { button, element } from '../../foundation/page/element';
import { shieldFromDoubleTap } from '../../foundation/page/haste';
import { spinner } from '../../foundation/page/loading';
import { t } from '../../foundation/text/strings';
import { legfeljebb } from '../../foundation/wait';
import { harder } from '../../game/player/player';
import type { TrialScreen } from '../../quests/catalogue';
import { categoryOf } from '../../quests/category';
import { quizTimer } from '../../quests/clock';
import { winTrial } from '../../quests/finish';
import { takePenalty } from '../../quests/loss';
import { noteQuizStart } from '../../quests/quota';
import { resultView } from '../../quests/result';
import '../../quests/frame/broad.css';
import { loadBanks } from './banks';
import { drawQuestions } from './questions';
import './quiz.css';

/** How long to wait for the questions. Those that take longer to load are ready for the next try. */
const LONGEST_WAIT_MS = 20_000;
/** How long the marked answers are shown after a wrong choice. */
const MARKED_MS = 1400;

function enableNext(next: HTMLButtonElement): void {
  next.disabled = false;
  next.focus({ preventScroll: true });
  next.scrollIntoView({ block: 'nearest' });
}

/** A round of questions against one clock. The first wrong answer ends it. */
export const renderQuiz: TrialScreen = async (host, card, { place, title }) => {
  const { run, pop } = card;
  const { count, seconds, reward, rewardMin } = CONFIG.quests.quiz;
  host.append(element('div', { class: 'quiz-wait' }, spinner()));
  await legfeljebb(loadBanks(), LONGEST_WAIT_MS);
  if (run.over) return;
  const questions = drawQuestions(categoryOf(place.type), count, Math.random);
  if (questions.length === 0) {
    host.replaceChildren(
      element('p', {}, t('quest.noQuestions')),
      element('div', { class: 'buttons' }, button(t('quest.back'), pop)),
    );
    return;
  }

  noteQuizStart(place, 'quiz');
  const time = harder('quizSeconds', seconds);
  const clock = quizTimer(run, time, timeOut);
  const body = element('div', { class: 'quiz broad' });
  host.replaceChildren(clock.node, body);
  run.lock('trial');
  ask(0);

  function ask(n: number): void {
    const question = questions[n];
    if (!question) {
      win();
      return;
    }
    const text = element('h3', { attributes: { tabindex: -1 } }, question.q);
    const next = button(t('quest.next'), () => ask(n + 1), { class: 'main-button', attributes: { disabled: true } });
    const below = element('div', { class: 'buttons' }, next);
    body.replaceChildren(
      element('p', { class: 'quiz-progress' }, t('quest.progress', { n: n + 1, all: questions.length })),
      text,
      answers(question, (right) => (right ? enableNext(next) : fail(question, below))),
      below,
    );
    text.focus({ preventScroll: true });
    // An answer may lie where "Continue" was: a double tap would give it unread.
    shieldFromDoubleTap(body);
  }

  function decide(): void {
    clock.stop();
    run.unlock();
  }

  function fail({ q, a, c }: QuizQuestion, below: HTMLElement): void {
    decide();
    // The notice closes the card with the marked answers, so it repeats the right one.
    const showPenalty = takePenalty(t('quest.failed'), [q, t('riddle.solved', { n: a[c] })]);
    const show = run.guarantee(() => {
      below.replaceWith(resultView(card, '✕', t('quest.failed'), element('p', {}, t('quest.failedNote'))));
      showPenalty();
    });
    run.after(MARKED_MS, show);
  }

  function timeOut(): void {
    decide();
    const note = t('quest.timeoutNote', { sec: time });
    body.replaceChildren(resultView(card, '⌛', t('quest.timeout'), element('p', {}, note)));
    // The notice says why, or a player who had every answer right would wonder about the penalty.
    takePenalty(t('quest.timeout'), [note])();
  }

  function win(): void {
    decide();
    clock.node.remove();
    body.replaceChildren();
    const all = questions.length;
    // Always `reward`: a wrong answer would have ended the round, so all answers were right.
    const coins = all >= Math.min(rewardMin, all) ? reward : 0;
    const what = { kind: 'quiz', quiz: title } as const;
    winTrial(body, card, place, {
      what,
      xp: CONFIG.progress.xp.quizPerfect,
      coins,
      head: t('quest.perfect', { all }),
    })();
  }
};

/** The answers to choose from. The player can choose only once. */
function answers({ a, c }: QuizQuestion, chosen: (right: boolean) => void): HTMLElement {
  const choose = (i: number) => {
    for (const choice of choices) choice.disabled = true;
    choices[c]?.classList.add('right');
    if (i !== c) choices[i]?.classList.add('wrong');
    chosen(i === c);
  };
  const choices = a.map((text, i) => button(text, () => choose(i), { class: 'sheet-choice' }));
  return element('div', { class: 'quiz-answers' }, ...choices);
}
