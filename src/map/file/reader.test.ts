/*
 * Checks that the cursor's read methods turn sample bytes into the right value and use up exactly
 * those bytes, and how they behave where the data ends.
 */
import { expect, test } from 'vitest';
import { Reader } from './reader';

// 64 needs two signed bytes, since the last holds six bits: 0xc0 gives 64, 0x00 adds nothing.
test.each([
  ['vbeU', [0x7f], 127],
  ['vbeU', [0x80, 0x01], 128],
  ['vbeU', [0xff, 0xff, 0x03], 65535],
  ['vbeU', [0xff, 0xff, 0xff, 0xff, 0xff, 0x01], 2 ** 36 - 1],
  ['vbeS', [0x41], -1],
  ['vbeS', [0x3f], 63],
  ['vbeS', [0xc0, 0x00], 64],
  ['vbeS', [0x80, 0x41], -128],
  ['s8', [0xff], -1],
  ['s16', [0xff, 0xfe], -2],
  ['s32', [0xff, 0xff, 0xff, 0xfd], -3],
  ['u32', [0xff, 0xff, 0xff, 0xff], 2 ** 32 - 1],
  ['u40', [0x80, 0, 0, 0, 0], 2 ** 39],
  ['s64', [0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xfc], -4],
  ['f32', [0x3f, 0xc0, 0, 0], 1.5],
  ['utf8', [0], ''],
  ['utf8', [3, 0x31, 0x32, 0x61], '12a'],
  ['utf8', [3, 0x54, 0xc3, 0xb3], 'Tó'],
] as const)('%s reads %j', (read, bytes, value) => {
  const r = new Reader(Uint8Array.from(bytes));
  expect(r[read]()).toBe(value);
  expect(r.remaining()).toBe(0);
});

test.each(['u8', 'u16', 'u32', 'vbeU', 'vbeS'] as const)('%s never invents a number past the end', (read) => {
  // One byte is left, or none for u8; its high bit makes the variable-length reads want another.
  expect(() => new Reader(Uint8Array.of(0x80, 0x80, 0x80), read === 'u8' ? 3 : 2)[read]()).toThrow(RangeError);
});

test('a text that the data cuts off is shorter, and the next number fails', () => {
  const r = new Reader(Uint8Array.of(5, 0x41, 0x42));
  expect(r.utf8()).toBe('AB');
  // The cursor moved by the stated length, 5, to position 6, past the end at 3.
  expect(() => r.u8()).toThrow(RangeError);
});
