/** An error that whoever starts the server can put right; the message says how. */
export class StartError extends Error {}

interface Failure extends NodeJS.ErrnoException {
  port?: number;
}

const notHere = () =>
  'KESTRINE_HOST must be an address of this machine, or :: for all of them (0.0.0.0 on a machine without IPv6).';
const notWritable = ({ path }: Failure) =>
  `${path} can't be written. Let this user own it, or name another folder in KESTRINE_DATA.`;

/** What the owner can do about a failure, by Node's code for it. */
const REMEDIES: Record<string, (failure: Failure) => string> = {
  ENOSPC: () => 'The disk is full. Make room on it, then start again.',
  EACCES: notWritable,
  EROFS: notWritable,
  // Node's error for a new folder on a read-only disk.
  'mkdir ENOENT': notWritable,
  'listen EACCES': ({ port }) =>
    `This user may not open port ${port}. Choose another in KESTRINE_PORT, or on Linux allow it until the next boot:
  sudo sysctl net.ipv4.ip_unprivileged_port_start=${port}`,
  EADDRINUSE: ({ port }) => `Port ${port} is taken. Stop what uses it, or choose another in KESTRINE_PORT.`,
  EADDRNOTAVAIL: notHere,
  // An IPv6 address on a machine without IPv6.
  EAFNOSUPPORT: notHere,
  ENOTFOUND: notHere,
  EAI_AGAIN: notHere,
};

/** What the log says of a failure: how the owner can put it right, or else the whole error. */
export function wordsFor(error: unknown): unknown {
  if (error instanceof StartError) return error.message;
  const { code = '', syscall } = error as Failure;
  const remedy = REMEDIES[`${syscall} ${code}`] ?? REMEDIES[code];
  return remedy ? remedy(error as Failure) : error;
}

/** Opens a server from the command line. Ctrl+C closes it. */
export async function run(open: () => Promise<{ close(): PromiseLike<unknown> }>): Promise<void> {
  // The log's reader may go away, as a terminal does at logout. The game goes on for the players.
  for (const log of [process.stdout, process.stderr]) log.on('error', () => {});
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
