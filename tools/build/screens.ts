import type { CSSOptions } from 'vite';

/** A phone on its side. Below 240px of height, its keyboard is open, and the text field needs all the room. */
const SIDEWAYS = '(240px <= height < 500px) and (width >= 560px)';

/** The names that style sheets use for a phone on its side, and for one with large letters, held either way. */
const SCREENS = {
  '(--sideways)': SIDEWAYS,
  '(--large-letters)': `(width < 20em), ${SIDEWAYS} and (width < 35em)`,
};

/** Replaces these names in `@media` rules by their conditions. */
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
