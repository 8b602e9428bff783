// Copies the game's fonts from their packages into public/fonts: npx tsx tools/art/fonts.ts
import { copyFileSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { format, resolveConfig } from 'prettier';

const FONTS = [
  { name: 'cinzel', family: 'Cinzel', weight: 600 },
  { name: 'medievalsharp', family: 'MedievalSharp', weight: 400 },
];
/** Enough for all languages of the game and the street names of its countries, but for Greek and Cyrillic. */
const ALPHABETS = ['latin-ext', 'latin'];

const folder = new URL('../../public/fonts/', import.meta.url);
const packaged = (font: string, file: string) => fileURLToPath(import.meta.resolve(`@fontsource/${font}/${file}`));

rmSync(folder, { recursive: true, force: true });
mkdirSync(folder, { recursive: true });
const faces = FONTS.flatMap(({ name, family, weight }) => {
  copyFileSync(packaged(name, 'LICENSE'), new URL(`${name}-licence.txt`, folder));
  const ranges = JSON.parse(readFileSync(packaged(name, 'unicode.json'), 'utf8')) as Record<string, string>;
  return ALPHABETS.map((alphabet) => {
    const file = `${name}-${alphabet}.woff2`;
    copyFileSync(packaged(name, `files/${name}-${alphabet}-${weight}-normal.woff2`), new URL(file, folder));
    return `@font-face {
  font-family: '${family}';
  font-weight: ${weight};
  font-display: swap;
  src: url('${file}') format('woff2');
  unicode-range: ${ranges[alphabet]};
}
`;
  });
});
const sheet = fileURLToPath(new URL('fonts.css', folder));
writeFileSync(sheet, await format(faces.join('\n'), { ...(await resolveConfig(sheet)), filepath: sheet }));
