import { describe, expect, test } from 'vitest';
import type { t as textOf } from '../../foundation/text/strings';
import { emailProblems, newPassword, passwordProblems, registerProblems } from './validate';

const t = ((key: string) => key) as typeof textOf;
const GOOD = {
  email: 'ilka@example.com',
  name: 'Ilka',
  pass: '12345678',
  pass2: '12345678',
  lang: 'hu',
  consent: true,
};
const check = (values: Partial<typeof GOOD>) => registerProblems({ ...GOOD, ...values }, {}, t);

describe('an address', () => {
  test.each([
    ['', 'reg.errEmailEmpty'],
    ['  a@b.c  ', undefined],
    ['a..b@example.com', undefined],
    ['ilka@example', 'reg.errEmailBad'],
    ['ilka@-example.com', 'reg.errEmailBad'],
    [`ilka@${'a'.repeat(64)}.com`, 'reg.errEmailBad'],
    [`${'a'.repeat(65)}@example.com`, 'reg.errEmailBad'],
    ['ilka@péld.hu', 'reg.errEmailBad'],
    [`a@${'b.'.repeat(93)}cc`, undefined],
    [`a@${'b.'.repeat(93)}ccc`, 'reg.errEmailLong'],
  ])('%s: %s', (email, problem) => expect(check({ email }).email).toBe(problem));
});

describe('a name', () => {
  test.each([
    [' Ilka ', undefined],
    ['Őrző 2.', undefined],
    ['Вера', undefined],
    ['a  b', undefined],
    ['12345', undefined],
    ['สมชาย ใจดี', undefined],
    ['राहुल शर्मा', undefined],
    ['လှိုင်', undefined],
    ['a!', 'reg.errNameLen'],
    ['Ilka!', 'reg.errNameChars'],
    ['_Ilka', 'reg.errNameChars'],
    ['a\tbc', 'reg.errNameChars'],
    ['\u3164\u3164\u3164', 'reg.errNameChars'],
    ['Ilka\u1160', 'reg.errNameChars'],
    // Marks: one for any script, one around its letter, one at the start, one twice, a pile of four.
    ['Ilka\u030d', 'reg.errNameChars'],
    ['Вера\u0488', 'reg.errNameChars'],
    ['\u0e34Ilka', 'reg.errNameChars'],
    ['น\u0e49\u0e49ำ', 'reg.errNameChars'],
    ['ก\u0e34\u0e48\u0e4c\u0e4d', 'reg.errNameChars'],
    ['a'.repeat(21), 'reg.errNameLen'],
    [`a${'𝒜'.repeat(10)}`, 'reg.errNameLen'],
  ])('%s: %s', (name, problem) => expect(check({ name }).name).toBe(problem));
});

test.each([
  ['1234567', '', { password: 'reg.errPassShort' }],
  ['        ', '        ', {}],
  ['a'.repeat(201), '', { password: 'reg.errPassLong' }],
  ['12345678', '12345679', { password2: 'reg.errPassMismatch' }],
])('the new password "%s", repeated as "%s"', (pass, pass2, problems) =>
  expect(newPassword(pass, pass2, {}, t)).toEqual(problems),
);

test('a registration lists all problems at once', () => {
  const problems = check({ email: 'a@b', name: 'ab', pass: 'short', lang: '', consent: false });
  expect(Object.keys(problems)).toEqual(['email', 'name', 'password', 'lang', 'consent']);
  expect(check({})).toEqual({});
});

test.each([
  ['', '', '', ['password', 'current']],
  ['12345678', '12345678', 'other', ['password']],
  ['short', 'short', 'short', ['password']],
  ['old', '12345678', '12345678', []],
])('from the password "%s" to "%s", repeated as "%s"', (current, pass, pass2, fields) =>
  expect(Object.keys(passwordProblems({ current, pass, pass2 }, {}, t))).toEqual(fields),
);

test('a short old password is accepted to change the address', () =>
  expect(emailProblems({ email: 'a@b.c', password: 'old' }, {}, t)).toEqual({}));
