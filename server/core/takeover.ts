import { existsSync, readFileSync, realpathSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { uptime } from 'node:os';
import { StartError } from './run';

function isAlive(pid: number): boolean {
  try {
    process.kill(pid, 0);
    return true;
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'EPERM';
  }
}

/** When a process began, which tells it from a later one with the same id; empty where only Linux could say. */
function startOf(pid: number): string | undefined {
  if (!isAlive(pid)) return undefined;
  if (process.platform !== 'linux') return '';
  const [state, ...numbers] = readFileSync(`/proc/${pid}/stat`, 'utf8').split(') ').at(-1)?.split(' ') ?? [];
  // A killed process stays listed until its parent asks after it.
  return state === 'Z' ? undefined : numbers[18];
}

/** Where a note lies, and its number on the disk: a copy has neither. */
const placeOf = (note: string) => [String(statSync(note).ino), realpathSync(note)] as const;

/** Whether another server works on the file of this owner's note. */
function isInUse(note: string): boolean {
  const [pid, start, number, ...path] = readFileSync(note, 'utf8').split(' ');
  if (pid === String(process.pid) || start === undefined || startOf(Number(pid)) !== start) return false;
  const [here, home] = placeOf(note);
  // It was copied with its folder while that server ran, and names the one beside.
  if (number !== undefined && number !== here && path.join(' ') !== home) return false;
  // Without a start to compare, one thing is sure: the ids are given anew when the machine has started since.
  return start !== '' || statSync(note).mtimeMs > Date.now() - uptime() * 1000;
}

/**
 * One server owns a file at a time; that of one that was killed is taken over. True when nobody has closed the file, or
 * it was copied while it was open.
 */
export function takeOver(file: string): boolean {
  const [note, lock] = [`${file}.owner`, `${file}.lock`];
  const wasOpen = existsSync(note) || existsSync(lock);
  if (existsSync(note) && isInUse(note)) {
    throw new StartError(`${file} is in use by another server; ${note} has its process id.`);
  }
  rmSync(lock, { recursive: true, force: true });
  writeFileSync(note, '');
  writeFileSync(note, [process.pid, startOf(process.pid), ...placeOf(note)].join(' '));
  return wasOpen;
}
