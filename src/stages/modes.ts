/** The music during a full-screen stage. */
export type StageMusic = 'battle' | 'bar' | 'none';

declare module '../foundation/events' {
  interface AppEvents {
    /** A full-screen stage began or ended. */
    'kestrine:battle': { on: boolean; music?: StageMusic };
    /** A trial began, or was decided or left. */
    'kestrine:trial': { on: boolean };
  }
}
