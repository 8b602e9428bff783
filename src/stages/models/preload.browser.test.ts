import { expect, test, vi } from 'vitest';
import { announce } from '../../foundation/events';
import type { ModelBytes } from './bytes';
import { preloadModels } from './preload';

const files = vi.hoisted(() => ({ asked: [] as string[], answer: {} as Partial<ModelBytes> }));

vi.mock('./bytes', () => ({
  modelBytes: (id: string) => {
    files.asked.push(id);
    return Promise.resolve({ gone: false, ...files.answer });
  },
}));

const wanted = () => preloadModels(['wolf', 'bear', 'rat']);

test('without a network one enemy is asked for, and all of them once it is back', async () => {
  wanted();
  await expect.poll(() => files.asked).toEqual(['wolf']);
  // The map lists its places anew.
  wanted();
  await new Promise((resolve) => requestIdleCallback(resolve));
  expect(files.asked).toEqual(['wolf']);

  files.answer = { buf: new ArrayBuffer(1) };
  announce('kestrine:auth');
  await expect.poll(() => files.asked).toEqual(['wolf', 'bear', 'rat', 'wolf']);
  wanted();
  await new Promise((resolve) => requestIdleCallback(resolve));
  expect(files.asked).toHaveLength(4);
});
