import { t } from '../text/strings';
import { element } from './element';

/** Requests shorter than this, in milliseconds, show no ring. */
const NET_DELAY_MS = 250;
/** The pause before a picture that failed to load is requested again. */
const ASK_AGAIN_MS = 2000;

/** Fades out a busy layer, which stays invisible until it is removed. */
const LIFTING: KeyframeAnimationOptions = { duration: 250, fill: 'forwards' };

const STATUS = { role: 'status', 'aria-live': 'polite' };

/** A dark layer with a turning ring, to cover a box while its content loads. */
export function spinner(label: string = t('ui.loading')): HTMLElement {
  return element(
    'div',
    { class: 'loading-layer', attributes: STATUS },
    element('span', { class: 'loading-ring' }),
    element('span', { class: 'sr-only' }, label),
  );
}

/** Fades a layer out and removes it. With its new class it lets touches through, and `setBusy` ignores it. */
function lift(layer: Element): void {
  layer.className = 'lifted-layer';
  layer.animate({ opacity: [1, 0] }, LIFTING).onfinish = () => layer.remove();
}

/** Covers the host with the busy layer, or removes it. The host needs a CSS `position` other than `static`. */
export function setBusy(host: Element | null | undefined, on: boolean, label?: string): void {
  if (!host) return;
  // A layer deeper inside belongs to another host.
  const layer = host.querySelector(':scope > .loading-layer');
  if (on && !layer) host.append(spinner(label));
  if (!on && layer) lift(layer);
  host.classList.toggle('is-busy', on);
}

/** Loads a picture under the busy layer of its host. A picture that has already loaded shows at once. */
export function loadImage(img: HTMLImageElement, url: string, host: Element): void {
  const there = () => img.complete && img.naturalWidth > 0;
  if (img.getAttribute('src') !== url || !there()) img.src = url;
  if (there()) {
    setBusy(host, false);
    return;
  }
  setBusy(host, true);
  const settled = () => {
    img.removeEventListener('load', settled);
    img.removeEventListener('error', settled);
    setBusy(host, false);
  };
  img.addEventListener('load', settled);
  img.addEventListener('error', settled);
}

/** The pictures that were requested a second time, with the address that had failed. */
const askedAgain = new WeakMap<HTMLImageElement, string>();

function checkPicture({ type, target }: Event): void {
  if (!(target instanceof HTMLImageElement)) return;
  const { src } = target;
  const isBroken = type === 'error';
  target.classList.toggle('is-broken', isBroken);
  if (!isBroken || askedAgain.get(target) === src) return;
  askedAgain.set(target, src);
  setTimeout(() => {
    if (target.src === src) target.src = src;
  }, ASK_AGAIN_MS);
}

/**
 * Hides every picture that fails to load, until it loads after all: the browser's symbol for broken pictures tells
 * players nothing. Each is requested once more, since phones lose single requests.
 */
export function hideBrokenPictures(): void {
  for (const type of ['load', 'error']) document.addEventListener(type, checkPicture, true);
}

let netCount = 0;
let netTimer: ReturnType<typeof setTimeout> | undefined;
let netEl: HTMLElement | undefined;
let netQuiet: (() => boolean) | undefined;

/** Counts a request to the game server, so that a small ring shows while any of them takes long. */
export function withNet<T>(request: Promise<T>): Promise<T> {
  netCount += 1;
  netRefresh();
  return request.finally(() => {
    netCount -= 1;
    netRefresh();
  });
}

/** Sets the function that decides when the ring stays hidden, such as while the game knows that it is offline. */
export function setNetQuiet(quiet: () => boolean): void {
  netQuiet = quiet;
}

/** Updates the ring. Also to be called when the function of `setNetQuiet` may have changed its answer. */
export function netRefresh(): void {
  if (!isWaiting()) {
    clearTimeout(netTimer);
    netTimer = undefined;
    if (netEl) netEl.hidden = true;
    return;
  }
  netTimer ??= setTimeout(() => {
    netTimer = undefined;
    if (isWaiting()) showNet();
  }, NET_DELAY_MS);
}

function isWaiting(): boolean {
  if (netCount === 0) return false;
  try {
    return !netQuiet?.();
  } catch {
    return true;
  }
}

function showNet(): void {
  if (typeof document === 'undefined') return;
  if (!netEl) {
    netEl = element(
      'div',
      { id: 'net-busy', attributes: STATUS },
      element('span', { class: 'loading-ring' }),
      element('span', { class: 'sr-only' }, t('ui.netBusy')),
    );
    document.body.append(netEl);
  }
  netEl.hidden = false;
}
