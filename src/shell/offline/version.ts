/** The mark at the end of the page, which shows that the whole page has arrived. */
export const markOf = (stamp: string): string => `<!-- Kestrine ${stamp} -->`;

const MARK = /<!-- Kestrine (\d+) -->/;

export const stampOf = (page: string): string | undefined => MARK.exec(page)?.[1];

/** The hash by which the offline worker recognises the files of its own build. */
export async function hashOf(bytes: BufferSource): Promise<string> {
  const hash = new Uint8Array(await crypto.subtle.digest('SHA-256', bytes));
  return btoa(String.fromCharCode(...hash.subarray(0, 9)));
}

/**
 * What a start does after the host's answer: `play` the cached version, `renew` it first, since the host has another
 * one, or `show` the answer itself, such as the login page of a network.
 */
export function afterAnswer(status: number, page: string, stamp: string): 'play' | 'renew' | 'show' {
  if (status >= 500) return 'play';
  const served = status === 200 ? stampOf(page) : undefined;
  if (!served) return 'show';
  return served === stamp ? 'play' : 'renew';
}
