/*
 * Checks how a stored picture is read and replaced, with a fake store under the real module. The
 * record is written straight into the store as JSON, so older and malformed forms can be tried
 * too.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fakeStore } from '../../foundation/testing/fakestore';
import * as avatar from './avatar';

const PHOTO = 'data:image/jpeg;base64,AAAA';
const WOLF = 'icons/avatars/farkas.webp';
const WANDERER = 'icons/marker.png';

const stored = (content: unknown) => fakeStore({ 'kestrine.avatar': JSON.stringify(content) });

afterEach(() => void vi.unstubAllGlobals());

// A record without any picture is dropped whole, so its stamp reads 0 and not 8.
test.each([
  ['a built-in face', { v: 1, builtin: 'farkas', at: 5 }, WOLF, 5],
  ['a photo', { v: 1, data: PHOTO, at: 6 }, PHOTO, 6],
  ['the older form of a photo', { data: PHOTO }, PHOTO, 0],
  ['both at once', { builtin: 'farkas', data: PHOTO, at: 7 }, WOLF, 7],
  ['neither', { v: 1, builtin: '', at: 8 }, WANDERER, 0],
  ['something else', 'farkas', WANDERER, 0],
])('reads %s', (_, content, url, stamp) => {
  stored(content);
  expect([avatar.avatarUrl(), avatar.avatarStamp()]).toEqual([url, stamp]);
});

test('the picture of another device keeps its stamp, and a refused one leaves the old', () => {
  const store = stored({ v: 1, data: PHOTO, at: 6 });
  expect(avatar.adoptRemote({ builtin: 'farkas', data: PHOTO, at: 9 })).toBe(true);
  expect([avatar.exportAvatar(), avatar.avatarStamp()]).toEqual([{ builtin: 'farkas' }, 9]);
  store.full = true;
  // 'nobody' fails for its unknown id and the last call for lack of a picture; the two between are
  // valid and fail only at the full store.
  expect([
    avatar.setBuiltIn('nobody'),
    avatar.setBuiltIn('roka'),
    avatar.adoptRemote({ data: PHOTO, at: 10 }),
    avatar.adoptRemote({ at: 11 }),
  ]).toEqual([false, false, false, false]);
  expect([avatar.avatarUrl(), avatar.avatarStamp()]).toEqual([WOLF, 9]);
});
