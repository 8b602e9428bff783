import { setImmediate } from 'node:timers/promises';
import type { Stocks } from '../../src/foundation/client/wire';
import { STOCKS } from '../../src/sync/progress';
import type { Device, Game } from './device';

/** One of the player's devices. */
export interface Side {
  name: string;
  device: Device;
  online: boolean;
  /** Requests without an answer. */
  asking: number;
  /** The game that is played here: a new one begins whenever the player starts over. */
  game: string;
  /** What the player changed here and the server hasn't confirmed: nothing else may change it. */
  changed: Partial<Stocks>;
}

export const stocksOf = ({ player: { coins, elixir, hp } }: Game): Stocks => ({ coins, elixir, hp });

export const restart = ({ device }: Side) => device.restart();

/** A level lost may have cut the health. */
export function cutHealth({ changed, device }: Side): void {
  const max = device.run(({ player }) => player.max);
  if (!changed.hp || changed.hp <= max) return;
  changed.hp = max;
  // Back at the agreed value nothing counts as changed.
  if (max === device.run(({ memory }) => memory().agreed.hp)) delete changed.hp;
}

/** These values have reached the server. */
export function confirm({ changed }: Side, saved: Stocks): void {
  for (const name of STOCKS) if (changed[name] === saved[name]) delete changed[name];
}

/** Until the game has nothing left to tell the server. */
export async function rest(side: Side): Promise<void> {
  const current = () => side.device.run(({ engine }) => engine.idle());
  let finished: Promise<void> | undefined;
  while (finished !== current() || side.asking > 0) {
    // Looked at anew each time: the page may be closed, and another pass begin.
    const pass = current();
    void pass.then(() => (finished = pass));
    await setImmediate();
  }
}
