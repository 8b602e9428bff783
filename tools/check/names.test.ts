import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';

const filesOf = (root: string, ending: RegExp) =>
  readdirSync(root, { recursive: true, encoding: 'utf8' })
    .filter((name) => ending.test(name))
    .map((name) => ({ name, text: readFileSync(`${root}/${name}`, 'utf8') }));

const code = ['src', 'server']
  .flatMap((root) => filesOf(root, /(?<!\.test)\.ts$/))
  .map(({ text }) => text)
  .join('\n')
  .concat(readFileSync('index.html', 'utf8'));

/** Tells whether a name occurs in the code, either whole or made by a template such as `menu-${page}`. */
function isNamed(letters: string): (name: string) => boolean {
  const words = new Set(code.match(new RegExp(`[${letters}]+`, 'g')));
  const made = [...code.matchAll(/`([\w.-]*\$\{[^`\n]+)`/g)]
    .map(([, parts = '']) => parts.replaceAll(/\$\{.*?\}/g, '*'))
    .filter((parts) => /^[\w.*-]*\w\w[\w.*-]*$/.test(parts))
    .map((parts) => new RegExp(`^${parts.replaceAll('.', '\\.').replaceAll('*', `[${letters}]+`)}$`));
  return (name) => words.has(name) || made.some((shape) => shape.test(name));
}

test('every class and id of a sheet occurs in the code', () => {
  const named = isNamed('\\w-');
  const strangers = filesOf('src', /\.css$/).flatMap(({ name: file, text }) => {
    const selectors = text.replaceAll(/\/\*.*?\*\/|\{[^{}]*\}/gs, ' ').replaceAll(/@[^{;]*[{;]/g, ' ');
    const names = [...selectors.matchAll(/[.#]([a-z][\w-]*)/gi)].map(([, name = '']) => name);
    // The code makes the `mf-` classes from the categories of the map's features.
    return names.filter((name) => !named(name) && !name.startsWith('mf-')).map((name) => `${file}: ${name}`);
  });
  expect([...new Set(strangers)]).toEqual([]);
});

test('every text occurs in the code', () => {
  const named = isNamed('\\w.');
  const keys = Object.keys(JSON.parse(readFileSync('public/i18n/en.json', 'utf8')) as object);
  expect(keys.length).toBeGreaterThan(1000);
  expect(keys.filter((key) => !named(key.replace(/\.\d+$/, '')))).toEqual([]);
});
