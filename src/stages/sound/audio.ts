import type { AUDIO } from '../../foundation/config/config.services';

export type Channel = 'music' | 'battle' | 'sfx';
export type Track = keyof Pick<typeof AUDIO.music, 'ambient' | 'battle' | 'bar'>;

/** A sound that goes on until it is stopped. */
export interface SoundLoop {
  stop: () => void;
}

/** Plays an effect; `variant` chooses among its forms. Silent until the player's first tap. */
export function sfx(_name: string, _variant = 0): void {}
