import { doors } from './doors';

/** Whether the part of the page with this id is there and not hidden. */
export const shows = (id: string): boolean => document.getElementById(id)?.hidden === false;

/** What may lie over the map without being a window. */
const COVERS = ['setup', 'menu', 'intro-fog'];

/** With these the player first finds the way onto the map. */
const ARRIVAL = ['locating', 'intro-fog', 'offer'];

/** Whether the player is still on the way onto the map. A window may open above that. */
export const isArriving = (): boolean => ARRIVAL.some(shows);

/** Whether any window is open. */
export const windowOpen = (): boolean =>
  [...document.querySelectorAll<HTMLElement>('[id$="-popup"]')].some(({ hidden }) => !hidden);

/** The windows that no other covers by itself. */
const SPEAKERS = ['login', 'register', 'forgot', 'reset', 'notice', 'geo', 'rang'].map((name) => `${name}-popup`);

/** Whether the player is being told something, or is at the account's door. */
export const isAddressed = (): boolean => SPEAKERS.some(shows);

/** Whether a window may open by itself: nothing lies over the map and no trial runs. */
export const nyugodtAblak = (): boolean => !doors.placeCard?.locked() && !COVERS.some(shows) && !windowOpen();
