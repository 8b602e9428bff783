import { cdp } from 'vitest/browser';

/** Has the browser do what no page can, such as real touches and keys. */
export function devtools(command: string, options: object): Promise<unknown> {
  const session = cdp() as unknown as { send(command: string, options: object): Promise<unknown> };
  return session.send(command, options);
}
