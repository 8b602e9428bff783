import type { MazeKind } from '../../foundation/config/config.activities';
import { rezeg } from '../../foundation/device/haptics';
import { button, element } from '../../foundation/page/element';
import { sentences } from '../../foundation/text/series';
import { t, type TextKey } from '../../foundation/text/strings';
import type { CardContext, CardScreen } from '../../places/card/screen';
import { gains, resultView } from '../../quests/result';
import { sfx } from '../../stages/sound/audio';
import { arena } from '../../trials/battle/arena';
import { type Command, listenToKeys, listenToSwipes, pad } from './controls';
import { latszik, lepes, type MazeLayout, turned } from './grid';
import { drawMap, type Explorer } from './map';
import { MazeStage } from './mazestage';
import { LAST_MS, torchBar } from './torchbar';
import '../../trials/battle/battle.css';
import './maze.css';

export interface MazeOutcome {
  won: boolean;
  /** The share of the torch that is left. */
  maradek: number;
}

export interface MazeOptions {
  L: MazeLayout;
  fajta: MazeKind;
  /** How long the torch burns, in seconds. */
  ido: number;
  introKey: TextKey;
  /** Minutes for which a torch that went out closes the entrance. */
  szunet: number;
  /** The torch is lit. */
  onStart: () => void;
  /** Gives what the end brought or cost, the headline first. */
  onEnd: (outcome: MazeOutcome) => string[];
}

const TICK_MS = 200;
const CRACKLE_MS = 1700;
/** From the end to its result. */
const RESULT_MS = { won: 1500, lost: 1700 };
/** After a move, before the next one. */
const REST_MS = 10;
const WORDS_MS = 6000;

function renderMaze(host: HTMLElement, card: CardContext, o: MazeOptions): void {
  const { run } = card;
  const maze = o.L;
  const total = 1000 * Math.max(10, o.ido);
  const seen = new Set<number>();
  const me: Explorer = { cell: maze.start, dir: maze.startIrany, hasKey: false, doorOpen: false, seen };
  const walking = new AbortController();
  let litAt = 0;
  let steps = 0;
  let queued: Command | undefined;
  let rest: (() => void) | undefined;
  let hush: (() => void) | undefined;

  const bar = torchBar(total);
  const scene = arena(run);
  const map = element('canvas', { class: 'maze-map', on: { click: enlarge } });
  const words = element('p', { attributes: { role: 'status' } }, t('maze.howto'));
  const minutes = Math.max(1, Math.round(total / 60_000));
  const story = sentences(t(o.introKey, { n: minutes }), o.szunet > 0 && t('maze.rule', { n: o.szunet }));
  const intro = element('p', { class: 'maze-intro' }, story);
  const start = element('div', { class: 'buttons' }, button(t('maze.start'), light, { class: 'main-button' }));
  const foot = element('div', { class: 'battle-foot' }, intro, words, start);
  scene.box.classList.add('maze-stage');
  scene.box.append(map);
  host.append(element('div', { class: 'battle' }, bar.node, scene.box, foot));

  const stage = run.stage(() => new MazeStage(scene.box, maze, o.fajta));
  const alive = () => (stage?.lost ? undefined : stage);
  if (stage) stage.onLost = playOnMap;
  else playOnMap();
  listenToSwipes(scene.box, give);
  look();
  draw();

  function playOnMap(): void {
    scene.box.classList.add('maze-nostage');
    draw();
  }

  function enlarge(): void {
    scene.box.classList.toggle('maze-map-nagy');
    draw();
  }

  function draw(): void {
    drawMap(map, maze, me);
  }

  function look(): void {
    for (const cell of latszik(maze, me.cell, me.doorOpen)) seen.add(cell);
  }

  function log(text: string): void {
    words.textContent = text;
    hush?.();
    hush = run.after(WORDS_MS, () => (words.textContent = ''));
  }

  function light(): void {
    const buttons = pad(give);
    intro.remove();
    start.replaceWith(buttons);
    buttons.querySelector<HTMLElement>('.elore')?.focus();
    run.play('none');
    run.lock('trial');
    log(t('maze.howto'));
    litAt = Date.now();
    o.onStart();
    listenToKeys(give, AbortSignal.any([run.signal, walking.signal]));
    let crackledAt = 0;
    const stop = run.every(TICK_MS, () => {
      if (walking.signal.aborted) {
        stop();
        return;
      }
      const left = timeLeft();
      bar.burn(left);
      alive()?.faklya(left / total);
      if (left <= LAST_MS && Date.now() - crackledAt >= CRACKLE_MS) {
        crackledAt = Date.now();
        sfx('serceg');
      }
      if (left === 0) finish(false);
    });
    draw();
  }

  /** By the time of day: a page in the background gains nothing. */
  const timeLeft = () => Math.max(0, total - (Date.now() - litAt));

  /** Obeys at once, or after the move that is under way; of several commands the last one counts. */
  function give(command: Command): void {
    if (litAt === 0 || walking.signal.aborted) return;
    if (alive()?.mozog()) queued = command;
    else obey(command);
  }

  function obey(command: Command): void {
    rest?.();
    queued = undefined;
    const ms = command === 'elore' || command === 'hatra' ? step(command) : turn(command);
    draw();
    if (walking.signal.aborted) return;
    rest = run.after(ms + REST_MS, () => queued && obey(queued));
  }

  function turn(command: 'bal' | 'jobb'): number {
    me.dir = turned(me.dir, command === 'jobb' ? 1 : -1);
    return alive()?.fordul(me.dir) ?? 0;
  }

  /** Gives the milliseconds that it takes. */
  function step(command: 'elore' | 'hatra'): number {
    const dir = turned(me.dir, command === 'elore' ? 0 : 2);
    const taken = lepes(maze, me.cell, dir, me.doorOpen);
    if (taken.ok) {
      me.cell = taken.hova;
      sfx('lepes', steps++);
      const ms = alive()?.lep(me.cell) ?? 0;
      arrive();
      return ms;
    }
    rezeg('talalat');
    if (taken.ok2 === 'ajto' && me.hasKey) return openDoor();
    if (taken.ok2 === 'ajto') log(t('maze.doorLocked'));
    sfx('koppan');
    return alive()?.koppan(dir) ?? 0;
  }

  function openDoor(): number {
    me.doorOpen = true;
    sfx('ajto');
    log(t('maze.doorOpened'));
    look();
    return alive()?.ajtoNyit() ?? 0;
  }

  function arrive(): void {
    look();
    if (me.cell === maze.kulcs && !me.hasKey) {
      me.hasKey = true;
      bar.showKey();
      alive()?.kulcsFel();
      sfx('kulcs');
      rezeg('jutalom');
      log(t('maze.keyFound'));
    }
    if (me.cell === maze.lada) finish(true);
  }

  function finish(won: boolean): void {
    if (walking.signal.aborted) return;
    walking.abort();
    run.unlock();
    scene.box.classList.add('over');
    const lines = o.onEnd({ won, maradek: won ? timeLeft() / total : 0 });
    words.textContent = '';
    scene.say(t(won ? 'maze.found' : 'maze.out'));
    rezeg(won ? 'gyozelem' : 'vereseg');
    if (won) alive()?.ladaFel();
    else {
      alive()?.kialszik();
      bar.burn(0);
      sfx('lose');
    }
    run.after(won ? RESULT_MS.won : RESULT_MS.lost, () => tell(won, lines));
  }

  function tell(won: boolean, [head = '', ...lines]: string[]): void {
    if (won) sfx('win');
    run.calm();
    scene.say('');
    foot.replaceWith(resultView(card, won ? '★' : '✕', head, gains(lines)));
  }
}

export const mazeScreen = (o: MazeOptions): CardScreen => ({
  title: t(`maze.title.${o.fajta}`),
  render: (host, card) => renderMaze(host, card, o),
});
