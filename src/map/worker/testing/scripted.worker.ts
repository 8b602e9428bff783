import '../tiles.worker';

/** What a test tells the worker before a request; the worker's own loop doesn't know such messages. */
export interface Script {
  /** What the next download gets; without one the network is down. */
  answer?: { status: number; headers?: Record<string, string>; body: ReadableStream<Uint8Array> };
  /** As in browsers that cannot rename a file. */
  noRename?: true;
}

let answer: Script['answer'];

globalThis.fetch = async () => {
  if (!answer) throw new TypeError('Failed to fetch');
  return new Response(answer.body, answer);
};

addEventListener('message', ({ data }: MessageEvent<{ script?: Script }>) => {
  if (!data.script) return;
  ({ answer } = data.script);
  if (data.script.noRename) delete FileSystemFileHandle.prototype.move;
});
