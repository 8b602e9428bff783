import { listen } from '../../foundation/events';

/** A trial's picture. It has no loop of its own: the map's loop steps it, so it rests whenever the map does. */
export interface TrialStage {
  /** Seconds. */
  update(dt: number): void;
}

let live: TrialStage | undefined;

export const liveStage = (): TrialStage | undefined => live;

/** What the trials tell the shell. */
export const stageHooks = {
  show: (stage: TrialStage): void => void (live = stage),
  /** A stage that is no longer the live one changes nothing. */
  hide(stage: TrialStage): void {
    if (stage === live) live = undefined;
  },
};

const setCardMode = (name: string, on: boolean) => document.getElementById('poi-popup')?.classList.toggle(name, on);

/** Gives the whole place card to a stage, and takes it back. */
export function followStageModes(): void {
  listen('kestrine:battle', ({ on }) => setCardMode('fighting', on));
  listen('kestrine:explore', ({ on }) => setCardMode('exploring', on));
}
