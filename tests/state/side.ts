import { setImmediate } from 'node:timers/promises';
import type { Device } from './device';

/** One of the player's devices. */
export interface Side {
  name: string;
  device: Device;
  online: boolean;
  /** How many requests still wait for an answer. */
  asking: number;
  /** The game that is played here, by the id of the wipe that began it; empty for the first one. */
  game: string;
  /** The health that the player has here and the server hasn't confirmed: nothing else may change it. */
  health?: number;
}

export const restart = ({ device }: Side) => device.restart();

/** Lowers the noted health to the player's maximum, which may have sunk with a lost level. */
export function cutHealth(side: Side): void {
  const max = side.device.run(({ player }) => player.max);
  if (side.health && side.health > max) noteHealth(side, max);
}

export function noteHealth(side: Side, hp: number): void {
  const agreed = side.device.run(({ syncState }) => syncState().agreed.hp);
  // Health that is back at the agreed value doesn't count as changed.
  if (hp === agreed) delete side.health;
  else side.health = hp;
}

/** Waits until the game has nothing left to tell the server. */
export async function waitUntilIdle(side: Side): Promise<void> {
  const current = () => side.device.run(({ engine }) => engine.idle());
  let finished: Promise<void> | undefined;
  while (finished !== current() || side.asking > 0) {
    // Read again in each round: the page may be closed, and another pass begin.
    const pass = current();
    void pass.then(() => (finished = pass));
    await setImmediate();
  }
}
