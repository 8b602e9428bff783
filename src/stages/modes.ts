/** The music during a game that fills the display. */
export type StageMusic = 'battle' | 'bar' | 'none';

declare module '../foundation/events' {
  interface AppEvents {
    /** A game that fills the display began or ended. */
    'kestrine:battle': { on: boolean; music?: StageMusic };
    /** A trial began, or was decided or left. */
    'kestrine:trial': { on: boolean };
  }
}
