/** The two ends of a range from which a value is picked at random or interpolated. */
export type Range = readonly [low: number, high: number];

export type Daypart = 'day' | 'dusk' | 'night';

/** A calendar window of "MM-DD" dates, both inclusive; it may wrap over the new year. */
export interface Season {
  from: string;
  to: string;
}
