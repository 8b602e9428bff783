import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { packagePage } from './page';

const folder = mkdtempSync(join(tmpdir(), 'kestrine-page-'));
const packer = join(folder, 'node_modules/vite/bin');
const home = process.cwd();

beforeAll(() => {
  mkdirSync(packer, { recursive: true });
  process.chdir(folder);
});
afterAll(() => {
  process.chdir(home);
  rmSync(folder, { recursive: true });
});

test.each([
  ['is killed', 'process.kill(process.pid, "SIGKILL")', 'perhaps there is too little memory'],
  ['may not write', 'throw new Error("EACCES: permission denied")', 'this user may not write to'],
  ['finds a mistake', 'throw new Error("a mistake")', 'The page could not be packaged.'],
])('a packer that %s ends the start with a sentence', async (_, script, words) => {
  writeFileSync(join(packer, 'vite.js'), script);
  const told = vi.spyOn(process.stderr, 'write').mockReturnValue(true);
  await expect(packagePage()).rejects.toThrow(words);
  expect(told.mock.calls.join('').includes('a mistake')).toBe(script.includes('a mistake'));
  told.mockRestore();
});
