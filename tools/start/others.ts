import type { Settings } from '../../server/core/game';

export interface Opening extends Pick<Settings, 'pageUrl' | 'proxy'> {
  /** Where the game listens. */
  host: string;
  /** Whether it speaks HTTPS itself. */
  hasCertificate: boolean;
}

const ONLY_HERE = /^(localhost$|127\.|::1$)/;

/** What is still missing before people on other machines can play as well. */
export function whatOthersNeed({ pageUrl, proxy, host, hasCertificate }: Opening): string | undefined {
  const { protocol, hostname } = new URL(pageUrl);
  if (ONLY_HERE.test(hostname) || protocol === 'http:') {
    return `Only this machine can play: from others, browsers give a page a place for its map, and a position, over HTTPS
  alone. Name the game's https:// address in KESTRINE_PAGE, and either the proxy that answers there in KESTRINE_PROXY
  or the certificate in KESTRINE_CERT and KESTRINE_KEY.`;
  }
  if (hasCertificate && ONLY_HERE.test(host))
    return 'Only this machine reaches the game: KESTRINE_HOST=0.0.0.0 opens it.';
  if (!hasCertificate && !proxy) {
    return `Name the proxy's IP address in KESTRINE_PROXY: without it all players seem to be one, who soon meets the limits
  for registrations and wrong passwords.`;
  }
  return undefined;
}
