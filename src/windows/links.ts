import { CONFIG } from '../foundation/config/config';
import { element } from '../foundation/page/element';
import { LOCALE, t, type TextKey } from '../foundation/text/strings';

export type TextLink = readonly [label: TextKey, address: string];

/** A link that leaves the game open and gives the other page no way back into it. */
export const outerLink = (text: string, href: string): HTMLAnchorElement =>
  element('a', { attributes: { href, target: '_blank', rel: 'noopener' } }, text);

/** Fills the element with a text whose placeholders become links. */
export function textWithLinks(host: Element, key: TextKey, links: Partial<Record<string, TextLink>>): void {
  const pieces = t(key)
    .split(/(\{\w+\})/)
    .filter(Boolean)
    .map((piece) => {
      const link = links[piece.slice(1, -1)];
      return link && piece.startsWith('{') ? outerLink(t(link[0]), link[1]) : piece;
    });
  host.replaceChildren(...pieces);
}

/** Fills the element with a text that has the link at its "{link}", or else at its end. */
export function textWithLink(host: Element, key: TextKey, linkKey: TextKey, address: string): HTMLAnchorElement {
  const [before = '', after = ''] = t(key).split('{link}');
  const link = outerLink(t(linkKey), address);
  host.replaceChildren(before, link, after);
  return link;
}

const legalPage = (page: 'termsUrl' | 'privacyUrl') => (): string =>
  CONFIG.legal[page][LOCALE] ?? CONFIG.legal[page].en ?? '';

export const termsUrl = legalPage('termsUrl');
export const privacyUrl = legalPage('privacyUrl');
