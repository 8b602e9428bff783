import type { SyncHandle } from '../filestore';
import '../tiles.worker';

/** What a test tells the worker before a request; the worker's own loop doesn't know such messages. */
export interface Script {
  /** What the next download gets; without one the network is down. */
  answer?: { status: number; headers?: Record<string, string>; body: ReadableStream<Uint8Array> };
  /** As in older browsers, which can neither rename a file nor tell how full the store is. */
  isOld?: true;
  /** As in browsers that let only one worker have a file open, even for reading. */
  noSharing?: true;
  /** The files of this size are gone: reading them fails, or claims so many bytes. */
  gone?: { size: number; claims?: number };
}

let answer: Script['answer'];
let gone: Script['gone'];

declare const FileSystemSyncAccessHandle: { prototype: SyncHandle };
const handles = FileSystemSyncAccessHandle.prototype;
const read = Object.getOwnPropertyDescriptor(handles, 'read')?.value as SyncHandle['read'];
handles.read = function script(buffer, options) {
  if (gone?.size !== this.getSize()) return Reflect.apply(read, this, [buffer, options]);
  if (gone.claims === undefined) throw new DOMException('', 'NotFoundError');
  return gone.claims;
};

globalThis.fetch = async () => {
  if (!answer) throw new TypeError('Failed to fetch');
  return new Response(answer.body, answer);
};

addEventListener('message', ({ data }: MessageEvent<{ script?: Script }>) => {
  if (!data.script) return;
  ({ answer, gone } = data.script);
  const files = FileSystemFileHandle.prototype;
  if (data.script.isOld) {
    delete files.move;
    Reflect.deleteProperty(StorageManager.prototype, 'estimate');
  }
  const open = Object.getOwnPropertyDescriptor(files, 'createSyncAccessHandle');
  if (data.script.noSharing && open) {
    files.createSyncAccessHandle = function alone() {
      return Reflect.apply(open.value as () => Promise<SyncHandle>, this, []);
    };
  }
});
