import { expect, test, vi } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { announce } from '../../foundation/events';
import type { ModelBytes } from '../../stages/models/bytes';
import { preloadFiles, preloadModels } from './queue';

const files = vi.hoisted(() => ({ asked: [] as string[], answer: {} as Partial<ModelBytes> }));

vi.mock('../../stages/models/bytes', () => ({
  modelBytes: (id: string) => {
    files.asked.push(id);
    return Promise.resolve({ gone: false, ...files.answer });
  },
}));

const wanted = () => preloadModels(['wolf', 'bear', 'rat']);

test('without a network one enemy is asked for, and all of them once it is back', async () => {
  wanted();
  await expect.poll(() => files.asked).toEqual(['wolf']);
  // The map lists its places again.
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

test('pictures come after the enemies that wait, and leave their room to further ones', async () => {
  const fetched = vi.spyOn(window, 'fetch').mockImplementation((address) => {
    files.asked.push(address as string);
    return Promise.resolve(new Response(''));
  });
  files.asked = [];
  preloadModels(['ghost']);
  preloadFiles(Array.from({ length: CONFIG.models.preloadMax }, (_, i) => `${i}.webp`));
  preloadModels(['spy']);
  await expect.poll(() => files.asked.at(-1)).toBe('spy');
  expect(files.asked.slice(0, 2)).toEqual(['ghost', '0.webp']);
  preloadFiles(['0.webp']);
  await new Promise((resolve) => requestIdleCallback(resolve));
  expect(fetched).toHaveBeenCalledTimes(CONFIG.models.preloadMax);
});
