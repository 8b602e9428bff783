import { announce } from '../../foundation/events';
import { storedRecord } from '../../foundation/stored';

declare module '../../foundation/events' {
  interface AppEvents {
    /** The arrow to the nearest notice board was switched on or off. */
    'kestrine:iranytu': undefined;
  }
}

const choice = storedRecord<string>({ name: 'compass', read: String, text: true });

/** Whether the player wants the arrow to the nearest notice board. */
export const bekapcsolva = (): boolean => choice.get() !== '0';

export function allit(on: boolean): boolean {
  choice.set(on ? '1' : '0');
  announce('kestrine:iranytu');
  return on;
}
