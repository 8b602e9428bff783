import type { ModelWorkerMessages, ModelWorkerReply, ModelWorkerType, Outcome } from './messages';

let munkas: Worker | undefined;
let lastId = 0;
const waiting = new Map<number, (outcome: Outcome<ModelWorkerType>) => void>();

function startWorker(): Worker {
  const worker = new Worker(new URL('./models.worker.ts', import.meta.url), { type: 'module' });
  worker.addEventListener('message', ({ data }: MessageEvent<ModelWorkerReply>) => {
    waiting.get(data.id)?.(data);
    waiting.delete(data.id);
  });
  worker.addEventListener('error', ({ message }) => {
    for (const settle of waiting.values()) settle({ ok: false, status: 0, error: message || 'worker hiba' });
    waiting.clear();
  });
  return worker;
}

/**
 * Sends a request to the worker, which alone writes the installed app's models. Never rejects: failures are answers.
 */
export function munkasKer<K extends ModelWorkerType>(
  type: K,
  payload: ModelWorkerMessages[K]['payload'],
): Promise<Outcome<K>> {
  munkas ??= startWorker();
  const id = ++lastId;
  munkas.postMessage({ ...payload, id, type }, []);
  return new Promise((resolve) => waiting.set(id, resolve));
}
