import { CONFIG } from '../../foundation/config/config';
import { receive } from '../../foundation/receive';

const RETRY_MS = 5000;

const buffers = new Map<string, AudioBuffer>();
/** Why a recording is missing. */
const hibak = new Map<string, string>();
let loading = false;
let lastLoad = 0;

const filesOf = (name: string) => [CONFIG.audio.sfx.files[name] ?? []].flat();
const keyOf = (name: string, index: number) => `${name}#${index}`;

async function load(context: BaseAudioContext, key: string, url: string): Promise<void> {
  try {
    const answer = await receive(url, { cache: 'no-cache' });
    if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
    buffers.set(key, await context.decodeAudioData(await answer.arrayBuffer()));
    hibak.delete(key);
  } catch (error) {
    const reason = String((error instanceof Error && error.message) || error);
    if (hibak.get(key) !== reason) console.info('hang: nem tölthető be —', url, `(${reason})`);
    hibak.set(key, reason);
  }
}

/** Fetches the recordings that are still missing, one after another. */
export async function loadSfx(context: BaseAudioContext): Promise<void> {
  if (loading) return;
  loading = true;
  lastLoad = Date.now();
  for (const name of Object.keys(CONFIG.audio.sfx.files)) {
    for (const [index, file] of filesOf(name).entries()) {
      const key = keyOf(name, index);
      if (!buffers.has(key)) await load(context, key, CONFIG.audio.dir + file);
    }
  }
  loading = false;
}

/** An effect's recording, once it's there. Asking for a missing one fetches it, for the next time. */
export function recording(context: BaseAudioContext, name: string, variant: number): AudioBuffer | undefined {
  const count = filesOf(name).length;
  if (count === 0) return undefined;
  const found = buffers.get(keyOf(name, variant % count));
  if (!found && Date.now() - lastLoad > RETRY_MS) void loadSfx(context);
  return found;
}

/** Which recordings have loaded, and why others haven't. */
export const recordingState = () => ({ betoltve: [...buffers.keys()].toSorted(), hibak: Object.fromEntries(hibak) });
