import { cdp } from 'vitest/browser';

/** Makes the browser do what a page can't, such as real touches and key presses. */
export function devtools(command: string, options: object): Promise<unknown> {
  const session = cdp() as unknown as { send(command: string, options: object): Promise<unknown> };
  return session.send(command, options);
}
