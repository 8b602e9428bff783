import { vi } from 'vitest';

export interface SentRequest {
  method: string;
  url: string;
  bearer?: string;
  body: unknown;
}

/** An answer's status and body; null: no answer comes. */
export type Answer = readonly [status: number, body?: unknown] | null;

/** Replaces the network with a scripted server. Returns the list of the requests, to which each new one is added. */
export function fakeServer(answer: (request: SentRequest) => Answer | Promise<Answer>): SentRequest[] {
  const sent: SentRequest[] = [];
  vi.stubGlobal('fetch', async (url: string, init: RequestInit = {}) => {
    const bearer = new Headers(init.headers).get('Authorization')?.replace('Bearer ', '');
    const body: unknown = typeof init.body === 'string' ? JSON.parse(init.body) : undefined;
    const request = { method: init.method ?? 'GET', url, bearer, body };
    sent.push(request);
    const given = await answer(request);
    if (!given) throw new TypeError('Failed to fetch');
    const [status, content] = given;
    return new Response(content === undefined ? null : JSON.stringify(content), { status });
  });
  return sent;
}
