import { readFileSync } from 'node:fs';
import { build, type Rolldown } from 'vite';
import { expect, test } from 'vitest';
import { isShell } from './offline';

const LIST = 'licences.json';

test('every build carries the notices of what it took from others, offline too', async () => {
  const { output } = (await build({
    logLevel: 'error',
    build: { write: false, license: { fileName: LIST } },
  })) as Rolldown.RolldownOutput;
  const notices = readFileSync('public/licences.txt', 'utf8');
  expect(isShell('licences.txt')).toBe(true);

  const list = output.find(({ fileName }) => fileName === LIST);
  const packages = JSON.parse(list?.type === 'asset' ? String(list.source) : '') as { name: string; text: string }[];
  expect(packages.map(({ name }) => name)).toContain('three');
  for (const { text } of packages) expect(notices).toContain(text);

  // The 3D engine keeps its copies of other packages in folders named `lib` or `libs`.
  const modules = output.flatMap((file) => (file.type === 'chunk' ? file.moduleIds : []));
  const copies = modules.flatMap((id) => /node_modules\/.*\/libs?\/([a-z]+)/.exec(id)?.[1] ?? []);
  expect(copies).toContain('meshopt');
  for (const name of copies) expect(notices).toContain(`--- ${name}`);
});
