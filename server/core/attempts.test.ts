import { expect, test } from 'vitest';
import { createAttempts } from './attempts';

test('a class that mistypes its passwords keeps out nobody who knows theirs, but nobody can guess at all accounts', () => {
  const attempts = createAttempts(() => 0);
  const guess = (account: string) => attempts.countOrWait('signIn', { target: account, sender: '192.0.2.1' }) === 0;
  const guesses = Array.from({ length: 20 * 10 }, (_, n) => guess(`forgetful ${n % 20}`));
  expect([guesses.every(Boolean), guess('forgetful 1'), guess('another child')]).toEqual([true, false, true]);
  expect(Array.from({ length: 1000 }, (_, n) => guess(`account ${n}`))).toContain(false);
});
