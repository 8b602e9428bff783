import type { CSSOptions } from 'vite';

/** Where a keyboard leaves still less height, the field that is written in needs all of it. */
const SIDEWAYS = '(240px <= height < 500px) and (width >= 560px)';

/** What style sheets call a phone on its side, and a phone, held either way, whose browser has large letters. */
const SCREENS = {
  '(--sideways)': SIDEWAYS,
  '(--large-letters)': `(width < 20em), ${SIDEWAYS} and (width < 35em)`,
};

/** Puts in `@media` what the names of screens mean. */
export const css: CSSOptions = {
  postcss: {
    plugins: [
      {
        postcssPlugin: 'screens',
        AtRule: {
          media(rule) {
            for (const [name, meaning] of Object.entries(SCREENS)) rule.params = rule.params.replace(name, meaning);
          },
        },
      },
    ],
  },
};
