export interface ElementOptions {
  id?: string;
  class?: string;
  /** Attributes by their HTML names. `true` sets an empty attribute, `false` none. */
  attributes?: Record<string, string | number | boolean>;
  on?: { [K in keyof HTMLElementEventMap]?: (event: HTMLElementEventMap[K]) => void };
}

/** A possible child of an element. Strings become text, never markup; false, null and undefined are left out. */
export type Child = Node | string | false | null | undefined;

/**
 * Keeps a number on the same line as the word after it, and a sign such as a dash on that of the word before it. Long
 * words may still wrap: together with their number, they wouldn't fit into a narrow column.
 */
export const nonBreaking = (text: string): string =>
  text.replace(/(\d) (?=%|\p{L}{1,8}(?![\p{L}’]))/gu, '$1\u00a0').replace(/ (?=[–—·×=/] )/g, '\u00a0');

/** Replaces the content of the element with the children. */
export const fill = (host: Element, ...children: Child[]): void =>
  host.replaceChildren(
    ...children
      .filter((child) => child !== false && child != null)
      .map((child) => (typeof child === 'string' ? nonBreaking(child) : child)),
  );

export function element<K extends keyof HTMLElementTagNameMap>(
  tag: K,
  options: ElementOptions = {},
  ...children: Child[]
): HTMLElementTagNameMap[K] {
  const made = document.createElement(tag);
  // Otherwise a mouse would drag a faint copy of the picture along.
  if (tag === 'img') made.draggable = false;
  if (options.id) made.id = options.id;
  if (options.class) made.className = options.class;
  for (const [name, value] of Object.entries(options.attributes ?? {})) {
    if (value !== false) made.setAttribute(name, value === true ? '' : String(value));
  }
  for (const [type, listener] of Object.entries(options.on ?? {})) {
    made.addEventListener(type, listener as EventListener);
  }
  fill(made, ...children);
  return made;
}

/** Creates an SVG element: a part of a drawing, or the whole drawing (`svg`). */
export function svgElement<K extends keyof SVGElementTagNameMap>(
  tag: K,
  attributes: Record<string, string | number>,
  ...children: Node[]
): SVGElementTagNameMap[K] {
  const made = document.createElementNS('http://www.w3.org/2000/svg', tag);
  for (const [name, value] of Object.entries(attributes)) made.setAttribute(name, String(value));
  made.append(...children);
  return made;
}

/** A button that only calls `press`. Without its type, it would also submit the form around it. */
export function button(
  label: Child | Child[],
  press: () => unknown,
  options: Omit<ElementOptions, 'on'> = {},
): HTMLButtonElement {
  const attributes = { type: 'button', ...options.attributes };
  return element('button', { ...options, attributes, on: { click: () => void press() } }, ...[label].flat());
}
