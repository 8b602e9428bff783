import type { CSSOptions } from 'vite';

/** Where a keyboard leaves still less height, the field that is written in needs all of it. */
const SIDEWAYS = '(240px <= height < 500px) and (width >= 560px)';

/** `@media (--sideways)` in a style sheet means a phone on its side. */
export const css: CSSOptions = {
  postcss: {
    plugins: [
      {
        postcssPlugin: 'sideways',
        AtRule: { media: (rule) => void (rule.params = rule.params.replace('(--sideways)', SIDEWAYS)) },
      },
    ],
  },
};
