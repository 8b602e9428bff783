import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { element } from '../../foundation/page/element';
import { tap } from '../../foundation/testing/thumb';
import { avatarUrl, clearAvatar, setBuiltIn } from '../../game/avatar/avatar';
import { player } from '../../game/player/player';
import { markerElement } from '../../view/scene/markerelement';
import { fetchParts } from '../../windows/part';
import { setFromFile } from './photo';
import { wireMarker } from './marker';
import { showProfile } from './profile';

const account = vi.hoisted(() => ({ signedIn: true, wipe: () => Promise.resolve(true) }));
vi.mock('../../foundation/client/auth', async (original) => ({
  ...(await original<object>()),
  isLoggedIn: () => account.signedIn,
}));
vi.mock('../../sync/wipe', async (original) => ({ ...(await original<object>()), wipeGame: () => account.wipe() }));

await fetchParts();

const press = (id: string) => document.getElementById(id)?.click();
const shows = (id: string) => document.getElementById(id)?.checkVisibility() ?? false;
const choose = (value: string) => document.querySelector<HTMLElement>(`.faces [value=${value}]`)?.click();

const paper = (width: number, height: number) =>
  element('canvas', { attributes: { width, height } }).getContext('2d') as CanvasRenderingContext2D;

/** A phone's photo: it lies on its side, and its Exif block says so. */
async function photoOnItsSide(): Promise<File> {
  const context = paper(600, 200);
  for (const [color, x, width] of [
    ['lime', 0, 600],
    ['red', 200, 100],
    ['blue', 300, 100],
  ] as const) {
    context.fillStyle = color;
    context.fillRect(x, 0, width, 200);
  }
  const blob = await new Promise<Blob | null>((done) => context.canvas.toBlob(done, 'image/jpeg', 1));
  const jpeg = new Uint8Array((await blob?.arrayBuffer()) ?? []);
  const turned = [0x01, 0x12, 0, 3, 0, 0, 0, 1, 0, 6, 0, 0];
  const exif = [0xff, 0xe1, 0, 34, ...[...'Exif\0\0MM\0*\0\0\0\b'].map((c) => c.charCodeAt(0)), 0, 1, ...turned];
  return new File([jpeg.slice(0, 2), Uint8Array.from([...exif, 0, 0, 0, 0]), jpeg.slice(2)], 'me.jpg');
}

/** Red, green and blue of the stored picture at a share of its height. */
async function colorAt(y: number): Promise<string> {
  const image = new Image();
  image.src = avatarUrl();
  await image.decode();
  const context = paper(512, 512);
  context.drawImage(image, 0, 0);
  const [r = 0, g = 0, b = 0] = context.getImageData(256, 512 * y, 1, 1).data;
  return [r, g, b].map((value) => (value > 128 ? 1 : 0)).join('');
}

beforeEach(() => {
  clearAvatar();
  account.signedIn = true;
});
afterEach(() => {
  press('profile-close');
  press('notice-ok');
  vi.restoreAllMocks();
});

test.each(['beside the page', 'by the page'])(
  'a photo decoded %s is stored upright, its middle cut square',
  async (by) => {
    if (by === 'by the page') vi.spyOn(window, 'createImageBitmap').mockRejectedValue(new Error('not here'));
    expect(await setFromFile(await photoOnItsSide())).toBe(true);
    expect(await Promise.all([0.02, 0.45, 0.55, 0.98].map(colorAt))).toEqual(['100', '100', '001', '001']);
  },
);

test.each([
  ['of another kind', new File(['<svg xmlns="http://www.w3.org/2000/svg"/>'], 'a.svg', { type: 'image/svg+xml' })],
  ['without a picture in it', new File(['no picture'], 'a')],
])('a file %s leaves the old picture', async (_, file) => {
  setBuiltIn('roka');
  expect(await setFromFile(file)).toBe(false);
  expect(avatarUrl()).toContain('roka');
});

test('a photo that the browser returns as noise is refused', async () => {
  const photo = await photoOnItsSide();
  setBuiltIn('roka');
  const noise = new ImageData(new Uint8ClampedArray(32).fill(200), 8);
  vi.spyOn(CanvasRenderingContext2D.prototype, 'getImageData').mockReturnValue(noise);
  expect(await setFromFile(photo)).toBe(false);
  expect(avatarUrl()).toContain('roka');
});

test('a face applies after Save, a photo at once', async () => {
  showProfile();
  press('avatar-pick');
  choose('farkas');
  press('avatar-cancel');
  expect(avatarUrl()).toContain('marker');

  press('avatar-pick');
  choose('farkas');
  press('avatar-save');
  expect([avatarUrl(), shows('avatar-pick')]).toEqual(['icons/avatars/farkas.webp', true]);

  press('avatar-pick');
  const chooser = document.getElementById('avatar-file') as HTMLInputElement;
  const files = new DataTransfer();
  files.items.add(await photoOnItsSide());
  chooser.files = files.files;
  chooser.dispatchEvent(new Event('change'));
  await expect.poll(avatarUrl).toMatch(/^data:/);
  press('avatar-cancel');
  expect(document.querySelector('#avatar-pick img')?.getAttribute('src')).toBe(avatarUrl());
});

const fox = () => document.querySelector<HTMLImageElement>('.faces [value=roka] + img');

test('a missing face is requested again when the picker opens', async () => {
  showProfile();
  press('avatar-pick');
  const lost = fox();
  await lost?.decode();
  if (lost) lost.src = 'data:,lost';
  await expect.poll(() => lost?.naturalWidth).toBe(0);
  press('avatar-cancel');
  press('avatar-pick');
  await expect.poll(() => fox()?.naturalWidth).toBeGreaterThan(0);
});

test('a name shows as it was typed', () => {
  player.setName('<b>Ilka & Co</b>');
  showProfile();
  expect(document.getElementById('profile-name')?.textContent).toBe('<b>Ilka & Co</b>');
});

test('a double tap on “Start over” deletes nothing', () => {
  const wipe = vi.spyOn(account, 'wipe');
  showProfile();
  for (const id of ['profile-wipe', 'profile-wipe-yes']) tap(document.getElementById(id));
  expect([shows('profile-wipe-yes'), wipe.mock.calls]).toEqual([true, []]);
});

test.each([
  ['yes', () => Promise.resolve(true), 'profile.wipeRemote'],
  ['no', () => Promise.resolve(false), 'profile.wipeLocalOnly'],
  ['it doesn’t say', () => new Promise<boolean>(() => undefined), 'profile.wipeLocalOnly'],
])('starting over asks first, and tells whether the server deleted too: %s', async (_, answer, told) => {
  vi.useFakeTimers();
  const wipe = vi.spyOn(account, 'wipe').mockImplementation(answer);
  showProfile();
  press('profile-wipe');
  press('profile-wipe-no');
  expect([shows('profile-wipe-yes'), shows('profile-wipe')]).toEqual([false, true]);
  expect(wipe).not.toHaveBeenCalled();

  press('profile-wipe');
  press('profile-wipe-yes');
  await vi.advanceTimersByTimeAsync(4000);
  vi.useRealTimers();
  expect([document.getElementById('notice-lines')?.textContent, shows('profile-popup')]).toEqual([told, false]);
});

test.each([
  ['a tap', 10, true, 'profile-popup'],
  ['a drag', 11, true, undefined],
  ['a tap by nobody', 0, false, 'login-popup'],
])('%s on the marker', (_, slid, signedIn, opens) => {
  document.getElementById('marker')?.remove();
  const marker = markerElement('data:,');
  marker.hidden = false;
  document.body.append(marker);
  account.signedIn = signedIn;
  setBuiltIn('roka');
  wireMarker();
  expect(marker.querySelector('img')?.src.includes('roka')).toBe(signedIn);
  marker.dispatchEvent(new PointerEvent('pointerdown', { clientX: 100 - slid }));
  marker.dispatchEvent(new MouseEvent('click', { clientX: 100, detail: 1 }));
  expect(['profile-popup', 'login-popup'].find(shows)).toBe(opens);
  press('login-close');
});
