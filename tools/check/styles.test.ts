import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';

const filesOf = (ending: string) =>
  readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith(ending) && !/test(ing)?[./]/.test(file))
    .map((file) => ({ file, text: readFileSync(`src/${file}`, 'utf8') }));

test('no sheet dresses what the page doesn’t have any more', () => {
  const code = [readFileSync('index.html', 'utf8'), ...filesOf('.ts').map(({ text }) => text)].join('\n');
  const words = new Set(code.match(/[\w-]+/g));
  // Some names are put together, as `menu-${page}` and `${window}-title`.
  const beginnings = new Set(code.match(/[\w-]+-(?=\$\{)/g));
  const endings = new Set(code.match(/(?<=\})-[\w-]+/g));
  const isPutTogether = (name: string) =>
    [...beginnings].some((part) => name.startsWith(part)) || [...endings].some((part) => name.endsWith(part));

  // The map's own looks are named after what it draws.
  const sheets = filesOf('.css').filter(({ file }) => file !== 'view/theme/layers.css');
  const strangers = sheets.flatMap(({ file, text }) => {
    const selectors = text.replace(/\/\*.*?\*\//gs, '').replace(/\{[^{}]*\}/g, '{}');
    const names = new Set(selectors.match(/(?<=[.#])[a-z][\w-]*/gi));
    return [...names].filter((name) => !words.has(name) && !isPutTogether(name)).map((name) => `${file}: ${name}`);
  });
  expect(strangers).toEqual([]);
});
