import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test, vi } from 'vitest';
import { editedFile } from './edited';

const folder = mkdtempSync(join(tmpdir(), 'kestrine-edited-'));
const file = join(folder, 'list.json');
afterAll(() => rmSync(folder, { recursive: true }));

const open = () => editedFile<unknown[]>(folder, 'list.json', 'a list', Array.isArray, []);

test('the last sound content of an edited file counts, and each fault is told once', () => {
  const told = vi.spyOn(console, 'error').mockImplementation(() => {});
  const read = open();
  for (const [edit, content, lines] of [
    [undefined, [], 0],
    ['[1]', [1], 0],
    ['[2,', [1], 1],
    ['{}', [1], 2],
    ['[2]', [2], 2],
    ['{}', [2], 3],
    [undefined, [], 3],
  ] as const) {
    if (edit === undefined) rmSync(file, { force: true });
    else writeFileSync(file, edit);
    expect([read(), read()]).toEqual([content, content]);
    expect(told).toHaveBeenCalledTimes(lines);
  }

  // If the file is damaged at the start, there is no earlier content to use, but the owner is there to read the
  // message.
  writeFileSync(file, '[2,');
  const later = open();
  expect(told).toHaveBeenCalledTimes(4);
  expect(later()).toEqual([]);
  told.mockRestore();
});
