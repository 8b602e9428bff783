import { announce } from '../events';
import { storedRecord } from '../stored';

const TAR = storedRecord<'be' | 'ki'>({
  name: 'effects',
  read: (value) => (value === 'be' || value === 'ki' ? value : undefined),
  text: true,
});

const saved = TAR.get();
let valasztas = saved && saved === 'be';

/** Whether the system asks for less motion. */
export const wantsLessMotion = (): boolean =>
  globalThis.matchMedia?.('(prefers-reduced-motion: reduce)').matches ?? false;

/** Whether decorative effects run now. The player's choice here wins over the system's reduced motion. */
export const bekapcsolva = (): boolean => valasztas ?? !wantsLessMotion();

/** Whether the player has made a choice. */
export const valasztott = (): boolean => valasztas !== undefined;

export function allit(v: boolean): boolean {
  valasztas = v;
  TAR.set(v ? 'be' : 'ki');
  announce('kestrine:effects', { on: v });
  return v;
}
