import { legfeljebb } from '../../foundation/wait';

const LONGEST_WAIT_MS = 3000;
/** One letter from each of the font's files, since the browser fetches only those that a text needs. */
const LETTERS = 'aő';

async function fontReady(): Promise<void> {
  const family = getComputedStyle(document.documentElement).getPropertyValue('--label-font').trim();
  if (family) await document.fonts.load(`600 26px ${family}`, LETTERS);
  await document.fonts.ready;
}

/** Waits for the font of the map's names, which are painted only once, in whatever font is there by then. */
export const loadLabelFont = (): Promise<void> =>
  legfeljebb(
    fontReady().catch((error: unknown) => console.warn('betűtípus:', error)),
    LONGEST_WAIT_MS,
  );
