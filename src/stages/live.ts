/** A trial's picture. It has no loop of its own: the map's loop steps it, so it rests whenever the map does. */
export interface TrialStage {
  /** To be called each frame with the seconds since the last one. */
  update(dt: number): void;
  dispose(): void;
}

let live: TrialStage | undefined;

/** The one stage that the loop steps. */
export const liveStage = (): TrialStage | undefined => live;

export const showStage = (stage: TrialStage): void => void (live = stage);

/** Stops stepping this stage, unless another one is live by now. */
export function hideStage(stage: TrialStage): void {
  if (stage === live) live = undefined;
}
