import { announce } from '../../foundation/events';
import type { StageMusic } from '../../stages/modes';
import { hideStage, showStage, type TrialStage } from '../../stages/live';

/**
 * What a run may do to the card around it. After `lock(true)`, only buttons on the screen itself lead out of the card.
 */
export interface CardFrame {
  lock: (on: boolean) => void;
  explore: () => void;
  play: () => void;
  restore: () => void;
}

/**
 * One showing of a card's screen. All that the screen starts belongs to the run. When the screen is left, `end` stops
 * the timers, aborts the signal, opens the lock, removes the stage, and shows a result that the player still waits for.
 */
export class ScreenRun {
  private readonly ending = new AbortController();
  private readonly timers = new Set<ReturnType<typeof setTimeout>>();
  private readonly stages = new Set<TrialStage>();
  private guaranteed: (() => void) | undefined;
  private trial = false;
  private fills = false;
  private begun = false;

  constructor(private readonly frame: CardFrame) {}

  /** Aborts when the screen is left. */
  get signal(): AbortSignal {
    return this.ending.signal;
  }

  get over(): boolean {
    return this.signal.aborted;
  }

  /**
   * Whether a game or an activity was begun on this screen. Stays true after its end, until the player leaves the
   * screen.
   */
  get plays(): boolean {
    return this.begun;
  }

  /** Runs a step later, unless the screen was left. Returns a function that cancels it. */
  after(ms: number, step: () => void): () => void {
    if (this.over) return () => {};
    const timer = setTimeout(() => {
      this.timers.delete(timer);
      step();
    }, ms);
    this.timers.add(timer);
    return () => this.cancel(timer);
  }

  /** Runs a step again and again until the screen is left or the returned function is called. */
  every(ms: number, step: () => void): () => void {
    if (this.over) return () => {};
    const timer = setInterval(step, ms);
    this.timers.add(timer);
    return () => this.cancel(timer);
  }

  private cancel(timer: ReturnType<typeof setTimeout>): void {
    clearTimeout(timer);
    this.timers.delete(timer);
  }

  /** Keeps the card from being left by accident. A trial also silences the map's music until it is decided. */
  lock(kind: 'trial' | 'plain' = 'plain'): void {
    if (this.over) return;
    this.begun = true;
    this.frame.lock(true);
    if (kind === 'trial') this.setTrial(true);
  }

  /** Opens the lock when the trial is decided or the activity is over. */
  unlock(): void {
    if (!this.over) this.open();
  }

  private open(): void {
    this.setTrial(false);
    this.frame.lock(false);
  }

  private setTrial(on: boolean): void {
    if (on === this.trial) return;
    this.trial = on;
    announce('kestrine:trial', { on });
  }

  /** Gives a game the whole display, without the card's arrow and close button. */
  play(music: StageMusic): void {
    if (this.over) return;
    this.begun = this.fills = true;
    this.frame.play();
    announce('kestrine:battle', { on: true, music });
  }

  /** Gives a quiet stage the whole display until the screen is left. */
  explore(): void {
    if (!this.over) this.frame.explore();
  }

  /** Gives the card its frame back, to show the result in it. */
  restoreFrame(): void {
    if (!this.over) this.shrink();
  }

  private shrink(): void {
    this.frame.restore();
    if (!this.fills) return;
    this.fills = false;
    announce('kestrine:battle', { on: false });
  }

  /** Builds a stage and shows it. Undefined when the device can't draw it: the game then goes on without a stage. */
  stage<Stage extends TrialStage>(build: () => Stage): Stage | undefined {
    try {
      const stage = build();
      this.stages.add(stage);
      showStage(stage);
      return stage;
    } catch (error) {
      console.warn('[kestrine]', error);
      return undefined;
    }
  }

  /** Removes a stage before the screen is left. */
  drop(stage: TrialStage): void {
    if (!this.stages.delete(stage)) return;
    hideStage(stage);
    stage.dispose();
  }

  /**
   * Calls `result` once: when the returned function is called, or at the latest when the run ends. A run has one such
   * result at a time: if there is a new one before that, the earlier one is never called.
   */
  guarantee(result: () => void): () => void {
    const tell = () => {
      if (this.guaranteed !== tell) return;
      this.guaranteed = undefined;
      result();
    };
    this.guaranteed = tell;
    if (this.over) tell();
    return tell;
  }

  end(): void {
    if (this.over) return;
    this.ending.abort();
    for (const timer of this.timers) clearTimeout(timer);
    this.timers.clear();
    this.open();
    this.guaranteed?.();
    this.shrink();
    for (const stage of this.stages) this.drop(stage);
  }
}
