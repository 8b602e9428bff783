import type { MazeKind } from '../../foundation/config/config.activities';
import { rezeg } from '../../foundation/device/haptics';
import { element } from '../../foundation/page/element';
import { sentences } from '../../foundation/text/series';
import { t, type TextKey } from '../../foundation/text/strings';
import type { CardContext, CardScreen } from '../../places/card/screen';
import { openGame } from '../../quests/frame/frame';
import { sfx } from '../../stages/sound/audio';
import { type Command, mazeKeys, listenToSwipes, mazePad } from './controls';
import { latszik, lepes, type MazeLayout, turned } from './grid';
import { drawMap, type Explorer } from './map';
import { MazeStage } from './mazestage';
import { LAST_MS, torchBar } from './torchbar';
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
  /** Minutes for which a lost run closes the entrance. */
  szunet: number;
  /** Called when the torch is lit. */
  onStart: () => void;
  /** Called at the end. Returns the lines that say what the run brought or cost, the headline first. */
  onEnd: (outcome: MazeOutcome) => string[];
}

const TICK_MS = 200;
const CRACKLE_MS = 1700;
/** From the end of the run to its result. */
const RESULT_MS = { won: 1500, lost: 1700 };
/** The pause between two moves. */
const REST_MS = 10;
const WORDS_MS = 6000;

function renderMaze(host: HTMLElement, card: CardContext, o: MazeOptions): void {
  const { run } = card;
  const maze = o.L;
  const total = 1000 * Math.max(10, o.ido);
  const seen = new Set<number>();
  const me: Explorer = { cell: maze.start, dir: maze.startIrany, hasKey: false, doorOpen: false, seen };
  let litAt = 0;
  let steps = 0;
  let queued: Command | undefined;
  let stopWaiting: (() => void) | undefined;
  let stopClearing: (() => void) | undefined;

  const bar = torchBar(total);
  const buttons = mazePad(onCommand);
  const minutes = Math.max(1, Math.round(total / 60_000));
  const game = openGame(host, card, {
    bar: bar.node,
    texts: {
      intro: sentences(t(o.introKey, { n: minutes }), o.szunet > 0 && t('maze.rule', { n: o.szunet })),
      howTo: t('maze.howto'),
      start: t('maze.start'),
    },
    controls: [buttons],
    keys: mazeKeys(onCommand),
    repeats: true,
    music: 'none',
    begin: lightTorch,
  });
  const { box } = game;
  const map = element('canvas', { class: 'maze-map', on: { click: enlarge } });
  box.classList.add('maze-stage');
  box.append(map);

  const stage = run.stage(() => new MazeStage(box, maze, o.fajta));
  const workingStage = () => (stage?.lost ? undefined : stage);
  if (stage) stage.onLost = playOnMap;
  else playOnMap();
  listenToSwipes(box, onCommand);
  markSeen();
  draw();

  function playOnMap(): void {
    box.classList.add('maze-nostage');
    draw();
  }

  function enlarge(): void {
    box.classList.toggle('maze-map-nagy');
    draw();
  }

  function draw(): void {
    drawMap(map, maze, me);
  }

  function markSeen(): void {
    for (const cell of latszik(maze, me.cell, me.doorOpen)) seen.add(cell);
  }

  function log(text: string): void {
    game.log(text);
    stopClearing?.();
    stopClearing = run.after(WORDS_MS, () => game.log(''));
  }

  function lightTorch(): void {
    buttons.querySelector<HTMLElement>('.elore')?.focus();
    log(t('maze.howto'));
    litAt = Date.now();
    o.onStart();
    let crackledAt = 0;
    const stop = run.every(TICK_MS, () => {
      if (!game.playing()) {
        stop();
        return;
      }
      const left = timeLeft();
      bar.burn(left);
      workingStage()?.faklya(left / total);
      if (left <= LAST_MS && Date.now() - crackledAt >= CRACKLE_MS) {
        crackledAt = Date.now();
        sfx('serceg');
      }
      if (left === 0) finish(false);
    });
    draw();
  }

  /** Milliseconds that the torch still burns: by the clock, so that a page in the background gains no time. */
  const timeLeft = () => Math.max(0, total - (Date.now() - litAt));

  /** Obeys at once, or after the move that is under way; of several commands the last one counts. */
  function onCommand(command: Command): void {
    if (!game.playing()) return;
    if (workingStage()?.mozog()) queued = command;
    else obey(command);
  }

  function obey(command: Command): void {
    stopWaiting?.();
    queued = undefined;
    const ms = command === 'elore' || command === 'hatra' ? step(command) : turn(command);
    draw();
    stopWaiting = run.after(ms + REST_MS, () => queued && game.playing() && obey(queued));
  }

  function turn(command: 'bal' | 'jobb'): number {
    me.dir = turned(me.dir, command === 'jobb' ? 1 : -1);
    return workingStage()?.fordul(me.dir) ?? 0;
  }

  /** Takes a step, opens the door or bumps into what is in the way. Returns the duration in milliseconds. */
  function step(command: 'elore' | 'hatra'): number {
    const dir = turned(me.dir, command === 'elore' ? 0 : 2);
    const taken = lepes(maze, me.cell, dir, me.doorOpen);
    if (taken.ok) {
      me.cell = taken.hova;
      sfx('lepes', steps++);
      const ms = workingStage()?.lep(me.cell) ?? 0;
      arrive();
      return ms;
    }
    rezeg('talalat');
    if (taken.ok2 === 'ajto' && me.hasKey) return openDoor();
    if (taken.ok2 === 'ajto') log(t('maze.doorLocked'));
    sfx('koppan');
    return workingStage()?.koppan(dir) ?? 0;
  }

  function openDoor(): number {
    me.doorOpen = true;
    sfx('ajto');
    log(t('maze.doorOpened'));
    markSeen();
    return workingStage()?.ajtoNyit() ?? 0;
  }

  function arrive(): void {
    markSeen();
    if (me.cell === maze.kulcs && !me.hasKey) {
      me.hasKey = true;
      bar.showKey();
      workingStage()?.kulcsFel();
      sfx('kulcs');
      rezeg('jutalom');
      log(t('maze.keyFound'));
    }
    if (me.cell === maze.lada) finish(true);
  }

  function finish(won: boolean): void {
    if (!game.playing()) return;
    const lines = o.onEnd({ won, maradek: won ? timeLeft() / total : 0 });
    // The map would cover the end of the run, but without a stage there is nothing else to see.
    if (workingStage()) map.remove();
    game.decide(won ? 'win' : 'lose', () => lines);
    if (won) {
      game.announceEnd(t('maze.found'), { resultMs: RESULT_MS.won, soundMs: RESULT_MS.won });
      workingStage()?.ladaFel();
    } else {
      game.announceEnd(t('maze.out'), { resultMs: RESULT_MS.lost });
      workingStage()?.kialszik();
      bar.burn(0);
    }
  }
}

export const mazeScreen = (o: MazeOptions): CardScreen => ({
  title: t(`maze.title.${o.fajta}`),
  render: (host, card) => renderMaze(host, card, o),
});
