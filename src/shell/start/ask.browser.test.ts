import { expect, test, vi } from 'vitest';
import { announce } from '../../foundation/events';
import { askUntilTold } from './ask';

test('what the server didn’t tell is asked for again, one request at a time, until it comes', async () => {
  const load = vi.fn(async () => load.mock.calls.length === 3);
  askUntilTold(load);
  const asked: number[] = [];
  for (let i = 0; i < 4; i++) {
    announce('kestrine:auth');
    await Promise.resolve();
    await Promise.resolve();
    asked.push(load.mock.calls.length);
  }
  expect(asked).toEqual([1, 2, 3, 3]);
});
