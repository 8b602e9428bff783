/** What whoever starts a server can put right; the message says how. */
export class StartError extends Error {}

/** Opens a server from the command line. Ctrl+C closes it; what its owner can put right is told in a sentence. */
export async function run(open: () => Promise<{ close(): PromiseLike<unknown> }>): Promise<void> {
  try {
    const opened = await open();
    for (const signal of ['SIGINT', 'SIGTERM'] as const) {
      process.once(signal, () => void opened.close().then(() => process.exit()));
    }
  } catch (error) {
    const isTaken = (error as NodeJS.ErrnoException).code === 'EADDRINUSE';
    console.error(isTaken || error instanceof StartError ? (error as Error).message : error);
    process.exit(1);
  }
}
