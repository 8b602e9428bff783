import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { element } from './element';
import { hideBrokenPictures, loadImage, netRefresh, setBusy, setNetQuiet, withNet } from './loading';
import './page.css';

const PICTURE = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"/>';

const shows = () => document.getElementById('net-busy')?.checkVisibility() ?? false;
const request = (ms: number) => withNet(new Promise((resolve) => setTimeout(resolve, ms)));

function cover() {
  const img = element('img');
  const inner = element('div');
  const host = element('div', {}, img, inner);
  host.style.cssText = 'position: relative; width: 300px; height: 120px; border-radius: 12px';
  document.body.append(host);
  return { host, inner, img, layer: () => host.querySelector(':scope > .loading-layer') };
}

describe('the ring of the game server', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  test.each([
    ['never for a short request', [200], []],
    ['from the first request’s grace time to the end of the last', [100, 600], [250, 300, 350, 400, 450, 500, 550]],
  ])('shows %s', async (_, requests, visibleAt) => {
    for (const ms of requests) void request(ms);
    const seen: number[] = [];
    for (let at = 0; at <= 700; at += 50) {
      if (shows()) seen.push(at);
      await vi.advanceTimersByTimeAsync(50);
    }
    expect(seen).toEqual(visibleAt);
  });

  test('hides while the game knows that it is offline', async () => {
    let offline = false;
    setNetQuiet(() => offline);
    void request(2000);
    await vi.advanceTimersByTimeAsync(300);
    const seen = [shows()];
    offline = true;
    netRefresh();
    seen.push(shows());
    offline = false;
    netRefresh();
    await vi.advanceTimersByTimeAsync(250);
    seen.push(shows());
    await vi.advanceTimersByTimeAsync(2000);
    expect([...seen, shows()]).toEqual([true, false, true, false]);
  });

  test('passes an error on and disappears', async () => {
    const failure = new Error('no way');
    await expect(withNet(Promise.reject(failure))).rejects.toBe(failure);
    await vi.advanceTimersByTimeAsync(300);
    expect(shows()).toBe(false);
  });
});

describe('the busy layer', () => {
  test('covers its host once and leaves inner ones alone', () => {
    const { host, inner, layer } = cover();
    setBusy(inner, true);
    setBusy(host, true, 'The stall opens');
    setBusy(host, true);
    expect(layer()?.textContent).toBe('The stall opens');
    expect(layer()?.getBoundingClientRect()).toEqual(host.getBoundingClientRect());
    setBusy(host, false);
    expect([layer(), host.className, inner.className]).toEqual([null, '', 'is-busy']);
  });

  test('fades out, and lets touches through meanwhile', async () => {
    const { host, inner } = cover();
    inner.style.height = '100%';
    setBusy(host, true);
    setBusy(host, false);
    const { x, y } = host.getBoundingClientRect();
    expect([host.childElementCount, document.elementFromPoint(x + 150, y + 60)]).toEqual([3, inner]);
    await expect.poll(() => host.childElementCount).toBe(2);
  });

  test.each([
    ['a good picture', PICTURE],
    ['a broken picture', 'data:image/png,none'],
  ])('waits for %s', async (_, url) => {
    const { host, img, layer } = cover();
    loadImage(img, url, host);
    expect(layer()).not.toBeNull();
    await expect.poll(layer).toBeNull();
  });

  test('hides a broken picture until it loads', async () => {
    hideBrokenPictures();
    const { host, img } = cover();
    const isSeen = () => getComputedStyle(img).visibility === 'visible';
    const failed = vi.fn();
    img.addEventListener('error', failed);
    loadImage(img, 'data:image/png,none', host);
    await expect.poll(() => [host.className, isSeen()]).toEqual(['', false]);
    // The picture is requested a second time.
    await expect.poll(() => failed).toHaveBeenCalledTimes(2);
    loadImage(img, PICTURE, host);
    await expect.poll(isSeen).toBe(true);
  });

  test('doesn’t flash over a loaded picture', async () => {
    const { host, img, layer } = cover();
    loadImage(img, PICTURE, host);
    await expect.poll(layer).toBeNull();
    loadImage(img, PICTURE, host);
    expect(layer()).toBeNull();
  });
});
