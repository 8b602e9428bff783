/** A point of the screen. */
export interface ScreenPoint {
  x: number;
  y: number;
}

export interface RewardFlightOptions {
  fajta: 'coins' | 'xp';
  n: number;
  honnan: ScreenPoint | undefined;
  cel: Element;
  /** Stands at the start for a moment. */
  felirat?: string;
  /** Hears of each part that lands; together they are `n`. */
  erkezik?: (part: number) => void;
  /** Comes once, after the last part. */
  vege?: () => void;
}

/** Lets a reward fly to its counter. */
export function repul({ n, erkezik, vege }: RewardFlightOptions): void {
  erkezik?.(n);
  vege?.();
}

/** The middle of an element that is to be seen. */
export function kozep(_element: Element | null | undefined): ScreenPoint | undefined {
  return undefined;
}

/** The pin of a place just won celebrates; resolves when it is done. */
export const unnepel = (_pin: Element): Promise<void> => Promise.resolve();
