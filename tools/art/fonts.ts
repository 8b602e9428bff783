// Writes the game's fonts, with only the characters that it needs, to public/fonts: npx tsx tools/art/fonts.ts
import { copyFileSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { format, resolveConfig } from 'prettier';
import subsetFont from 'subset-font';

interface Cut {
  name: string;
  family: string;
  weight: number;
  /** The weight that the style sheet declares, if it isn't the font's own. */
  as?: number;
  /** Per cent of the font's own size. */
  size?: number;
  /** Units by which its letters stand lower in their line. */
  lower?: number;
}

/** At this size the text is as wide as in Georgia, the fallback, so that no line moves when the font loads late. */
const TEXT = { name: 'eb-garamond', family: 'EB Garamond', size: 113 };

const CUTS: Cut[] = [
  // All letters of Cinzel are capitals, which would otherwise stand above the middle of every button.
  { name: 'cinzel', family: 'Cinzel', weight: 600, lower: 60 },
  { name: 'medievalsharp', family: 'MedievalSharp', weight: 400 },
  // The regular weight is too thin for a phone in the sun.
  { ...TEXT, weight: 500, as: 400 },
  { ...TEXT, weight: 700 },
];

/** The characters of the game's languages and of its countries' street names, except Greek and Cyrillic. */
const ALPHABETS = {
  'latin-ext': 'U+0100-017F, U+0218-021B',
  latin: 'U+0020-007E, U+00A0-00FF, U+0131, U+0152-0153, U+2010-2044, U+20AC, U+2122, U+2212',
};

/** Android's own text font, made as wide as the game's. */
const STAND_IN = `@font-face {
  font-family: 'Text Stand-in';
  src: local('Noto Serif');
  size-adjust: 92.5%;
}
`;

const folder = new URL('../../public/fonts/', import.meta.url);
const packaged = (font: string, file: string) => fileURLToPath(import.meta.resolve(`@fontsource/${font}/${file}`));

function charactersOf(ranges: string): string {
  const spans = ranges.matchAll(/U\+(\w+)(?:-(\w+))?/g);
  return Array.from(spans, ([, first = '', last = first]) => {
    const from = parseInt(first, 16);
    return String.fromCodePoint(...Array.from({ length: parseInt(last, 16) - from + 1 }, (_, i) => from + i));
  }).join('');
}

/** Enlarges the glyphs by a smaller em square. In the style sheet `size-adjust` would do it, but only since iOS 17. */
function resize(font: Buffer, percent: number): Buffer {
  const unitsPerEm = font.readUInt32BE(font.indexOf('head') + 8) + 18;
  font.writeUInt16BE(Math.round((100 * font.readUInt16BE(unitsPerEm)) / percent), unitsPerEm);
  return font;
}

/** Moves the letters down in their line. In the style sheet `ascent-override` would do it, but not in Safari. */
function sink(font: Buffer, units: number): Buffer {
  for (const [table, ascent] of [
    ['hhea', 4],
    ['OS/2', 68],
  ] as const) {
    const at = font.readUInt32BE(font.indexOf(table) + 8) + ascent;
    for (const edge of [at, at + 2]) font.writeInt16BE(font.readInt16BE(edge) + units, edge);
  }
  return font;
}

async function cut({ name, family, weight, as = weight, size = 100, lower = 0 }: Cut): Promise<string[]> {
  copyFileSync(packaged(name, 'LICENSE'), new URL(`${name}-licence.txt`, folder));
  const faces: string[] = [];
  for (const [alphabet, ranges] of Object.entries(ALPHABETS)) {
    const whole = readFileSync(packaged(name, `files/${name}-${alphabet}-${weight}-normal.woff2`));
    const file = `${name}-${as}-${alphabet}.woff2`;
    const characters = charactersOf(ranges);
    const font = sink(resize(await subsetFont(whole, characters, { targetFormat: 'sfnt' }), size), lower);
    writeFileSync(new URL(file, folder), await subsetFont(font, characters, { targetFormat: 'woff2' }));
    // The second address is for a font that failed to load: no browser requests the first one again.
    faces.push(`@font-face {
  font-family: '${family}';
  font-weight: ${as};
  font-display: swap;
  src: url('${file}') format('woff2'), url('${file}?') format('woff2');
  unicode-range: ${ranges};
}
`);
  }
  return faces;
}

rmSync(folder, { recursive: true, force: true });
mkdirSync(folder, { recursive: true });
const faces = await Promise.all(CUTS.map(cut));
const sheet = fileURLToPath(new URL('fonts.css', folder));
const css = [...faces.flat(), STAND_IN].join('\n');
writeFileSync(sheet, await format(css, { ...(await resolveConfig(sheet)), filepath: sheet }));
