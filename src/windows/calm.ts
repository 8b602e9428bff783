import { doors } from './doors';

/** Whether the part of the page with this id is there and not hidden. */
export const isShown = (id: string): boolean => document.getElementById(id)?.hidden === false;

/** What may lie over the map besides the windows that `isWindowOpen` finds. */
const COVERS = ['setup', 'menu', 'intro-fog'];

/** Whether the player's surroundings are visible. */
export const seesTown = (): boolean => !isShown('locating') && !isShown('intro-fog');

/** Whether the town can't be seen yet, or the game still offers a country's map. Windows may open above that offer. */
export const isArriving = (): boolean => !seesTown() || isShown('offer');

export const isWindowOpen = (): boolean =>
  [...document.querySelectorAll<HTMLElement>('[id$="-popup"]')].some(({ hidden }) => !hidden);

/** The windows where players type. */
export const FORMS = ['login', 'register', 'forgot', 'reset', 'account', 'name'].map((name) => `${name}-popup`);

/** The windows over which no other opens by itself. */
const IMPORTANT_WINDOWS = [...FORMS, 'notice-popup', 'geo-popup', 'rang-popup'];

let celebrations = 0;

/** Keeps windows from opening by themselves during a celebration on the map, which a notice follows. */
export async function holdWindowsDuring(celebration: Promise<void>): Promise<void> {
  celebrations += 1;
  await celebration.catch(console.warn);
  celebrations -= 1;
}

/** Whether the player is being told something, or has a form open. */
export const isImportantWindowOpen = (): boolean => celebrations > 0 || IMPORTANT_WINDOWS.some(isShown);

/** Whether a window may open by itself: nothing lies over the map and no trial runs. */
export const nyugodtAblak = (): boolean =>
  celebrations === 0 && !doors.placeCard?.locked() && !COVERS.some(isShown) && !isWindowOpen();
