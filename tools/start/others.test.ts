import { expect, test } from 'vitest';
import { whatOthersNeed } from './others';

const HOME = { pageUrl: 'http://localhost:8080/', host: '127.0.0.1', hasCertificate: false };
const AWAY = { ...HOME, pageUrl: 'https://play.example/' };

test.each([
  ['at home, an address', HOME, /KESTRINE_PAGE/],
  ['without HTTPS, an address', { ...HOME, pageUrl: 'http://192.168.1.5:8080/', host: '0.0.0.0' }, /KESTRINE_PAGE/],
  [
    'with a certificate alone, an address',
    { ...HOME, pageUrl: 'https://localhost/', hasCertificate: true },
    /KESTRINE_PAGE/,
  ],
  ['behind a proxy that it doesn’t know, its name', AWAY, /KESTRINE_PROXY/],
  ['behind a known proxy, nothing', { ...AWAY, proxy: '127.0.0.1' }, undefined],
  ['with a certificate that nobody reaches, an open port', { ...AWAY, hasCertificate: true }, /KESTRINE_HOST/],
  ['with a certificate and an open port, nothing', { ...AWAY, hasCertificate: true, host: '::' }, undefined],
])('%s', (_, opening, names) => {
  const need = whatOthersNeed(opening);
  if (names) expect(need).toMatch(names);
  else expect(need).toBeUndefined();
});
