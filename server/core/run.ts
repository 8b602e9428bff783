import { isDiskFull } from './disk';

/** What whoever starts a server can put right; the message says how. */
export class StartError extends Error {}

/** What its owner can put right in a sentence, the rest in full. */
function wordsFor(error: unknown): unknown {
  if (isDiskFull(error)) return 'The disk is full. Make room on it, then start again.';
  const isTaken = (error as NodeJS.ErrnoException).code === 'EADDRINUSE';
  return isTaken || error instanceof StartError ? (error as Error).message : error;
}

/** Opens a server from the command line. Ctrl+C closes it. */
export async function run(open: () => Promise<{ close(): PromiseLike<unknown> }>): Promise<void> {
  try {
    const opened = await open();
    for (const signal of ['SIGINT', 'SIGTERM'] as const) {
      process.once(signal, () => void opened.close().then(() => process.exit()));
    }
  } catch (error) {
    console.error(wordsFor(error));
    process.exit(1);
  }
}
