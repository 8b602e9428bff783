import { rezeg } from '../../foundation/device/haptics';
import { button, element, fill } from '../../foundation/page/element';
import { inheritFocus } from '../../foundation/page/focus';
import type { CardContext } from '../../places/card/screen';
import type { StageMusic } from '../../stages/modes';
import { sfx } from '../../stages/sound/audio';
import { gains, resultView } from '../result';
import { countIn } from './countdown';
import { gameScene, type Scene } from './scene';
import './broad.css';
import './frame.css';

/** How the end of a game sounds, and how it feels. */
const FEELS = { win: 'gyozelem', find: 'jutalom', lose: 'vereseg' } as const;

/** What one game puts into the page that all are played on. */
export interface Game {
  /** How the game stands. */
  bar: HTMLElement;
  texts: { intro: string; howTo: string; start: string };
  /** What the player plays with, from the start on. */
  controls: HTMLElement[];
  /** The controls are seen before the start, too. */
  preview?: boolean;
  /** Keys of a keyboard that do the same; letters in lower case. */
  keys?: Readonly<Record<string, () => void>>;
  /** A key that is held presses again and again. */
  repeats?: boolean;
  music: StageMusic;
  /** Nothing is at stake: the player may leave at any moment. */
  free?: boolean;
  /** The picture is wide: on a phone on its side, too, it stands above the controls. */
  wide?: boolean;
  /** Seconds in which the player gets ready; `ready` hears of them in milliseconds. */
  countdown?: number;
  ready?: (ms: number) => void;
  /** The player begins: from here on it counts. */
  begin: () => void;
}

export interface Frame extends Scene {
  /** Holds the words and the controls, and in the end the result. */
  foot: HTMLElement;
  playing: () => boolean;
  /** One sentence on what happens now. */
  log: (text: string) => void;
  /** Shows what the player may do now. */
  offer: (...controls: HTMLElement[]) => void;
  /** Nobody plays any more, and the player may leave. */
  stop: () => void;
  /** The game is decided, and rests. `tell` books and shows that once, in the card's own frame, or when it is left. */
  decide: (tell: () => void) => void;
  /** Calls out how it ended, and lets it be felt; it sounds after `soundMs`. */
  call: (how: keyof typeof FEELS, words: string, soundMs?: number) => void;
  /** Tells the result in words, the headline first. */
  result: (won: boolean, words: readonly string[]) => void;
}

/** A game's page: it waits for the player, has the whole display while they play, and ends in the card. */
export function openGame(host: HTMLElement, card: CardContext, game: Game): Frame {
  const { run } = card;
  const { bar, texts, controls, keys = {}, repeats, countdown = 0 } = game;
  const scene = gameScene(run);
  let playing = false;

  const intro = element('p', { class: 'game-intro' }, texts.intro);
  const words = element('p', { attributes: { role: 'status' } }, texts.howTo);
  const ready = element('div', { class: 'buttons' }, button(texts.start, start, { class: 'main-button' }));
  const pad = element('div', { class: 'game-pad' }, ...(game.preview ? controls : []), ready);
  const foot = element('div', { class: 'game-foot' }, element('div', { class: 'game-text' }, intro, words), pad);
  bar.classList.add('game-bar');
  const page = element('div', { class: `game broad ${game.wide ? 'wide' : ''}` }, bar, scene.box, foot);
  host.append(page);

  function start(): void {
    intro.remove();
    fill(pad, ...controls);
    inheritFocus(pad.querySelector('button'));
    run.play(game.music);
    if (!game.free) run.lock('trial');
    if (countdown === 0) {
      go();
      return;
    }
    game.ready?.(1000 * countdown);
    countIn(run, scene, countdown, () => {
      words.textContent = '';
      go();
    });
  }

  function go(): void {
    playing = true;
    window.addEventListener('keydown', onKey, { capture: true, signal: run.signal });
    game.begin();
  }

  function onKey(event: KeyboardEvent): void {
    const { key } = event;
    const press = keys[key.length === 1 ? key.toLowerCase() : key];
    if (!playing || event.ctrlKey || event.metaKey || event.altKey) return;
    // Who has gone to a plain button, such as the way out, presses that one.
    if (!press || (event.target as Element).closest?.('.buttons')) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (repeats || !event.repeat) press();
  }

  function stop(): void {
    playing = false;
    run.unlock();
  }

  return {
    ...scene,
    foot,
    playing: () => playing,
    log: (text) => void (words.textContent = text),
    offer: (...nodes) => fill(pad, ...nodes),
    stop,
    decide(tell) {
      stop();
      page.classList.add('decided');
      run.owe(() => {
        page.classList.remove('decided');
        run.calm();
        scene.say('');
        bar.remove();
        fill(foot);
        tell();
      });
      // A page that is put away may never come back.
      const tellUnseen = () => document.hidden && run.tell();
      document.addEventListener('visibilitychange', tellUnseen, { signal: run.signal });
    },
    call(how, text, soundMs = 0) {
      // Nobody saw the page, and it is told already.
      if (!run.owes) return;
      run.after(soundMs, () => sfx(how));
      rezeg(FEELS[how]);
      page.classList.toggle('lost', how === 'lose');
      words.textContent = '';
      // Whatever the last move brought still rises there.
      for (const risen of scene.box.querySelectorAll('.risen')) risen.remove();
      scene.say(text);
    },
    result(won, [head = '', ...lines]) {
      foot.append(resultView(card, won ? '★' : '✕', head, gains(lines)));
    },
  };
}
