/** Silence is counted in timer steps, not by the clock: after a device has slept, its network gets time to wake. */
const STEP_MS = 15_000;
const LONGEST_SILENCE = 4;

/**
 * Fetches a file. If nothing arrives for a minute, neither headers nor data, the request fails as if the network had
 * broken off: a browser would wait for ever. A transfer that makes progress may take as long as it needs.
 */
export async function receive(url: string, init: RequestInit = {}): Promise<Response> {
  const request = new AbortController();
  let silence = 0;
  const clock = setInterval(() => {
    silence += 1;
    if (silence < LONGEST_SILENCE) return;
    clearInterval(clock);
    request.abort(new Error('the network fell silent'));
  }, STEP_MS);

  try {
    const answer = await fetch(url, { ...init, signal: request.signal });
    silence = 0;
    if (!answer.body) {
      clearInterval(clock);
      return answer;
    }
    const heard = new TransformStream<Uint8Array, Uint8Array>({
      transform(chunk, body) {
        silence = 0;
        body.enqueue(chunk);
      },
      flush: () => clearInterval(clock),
    });
    // In the iPhone app, answers with the game's own sounds have status 0, which a new `Response` can't have: it gets
    // 200.
    return new Response(answer.body.pipeThrough(heard), answer.status ? answer : {});
  } catch (error) {
    clearInterval(clock);
    throw error;
  }
}
