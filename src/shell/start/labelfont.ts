import { legfeljebb } from '../../foundation/wait';

const LONGEST_WAIT_MS = 3000;
/** A letter of each of the font's files: the browser fetches only those that a text needs. */
const LETTERS = 'aő';

async function fontReady(): Promise<void> {
  const family = getComputedStyle(document.documentElement).getPropertyValue('--label-font').trim();
  if (family) await document.fonts.load(`600 26px ${family}`, LETTERS);
  await document.fonts.ready;
}

/** Waits for the font of the map's names, which are painted once with whatever font is there. */
export const loadLabelFont = (): Promise<void> =>
  legfeljebb(
    fontReady().catch((error: unknown) => console.warn('betűtípus:', error)),
    LONGEST_WAIT_MS,
  );
