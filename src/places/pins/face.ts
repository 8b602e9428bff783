import { Aside } from './aside';

/** The middle of the player's face, beside the feet. */
const SIZE = { y: -44, w: 36, h: 36 };
const SIDES = [
  { ...SIZE, x: 8, left: false },
  { ...SIZE, x: -44, left: true },
];

/** Lets the player's face and name hang on the side where they can be seen. */
export const face = new Aside(SIDES, ({ left }) => document.getElementById('marker')?.classList.toggle('left', left));
