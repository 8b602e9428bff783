import { doors } from './doors';

const visible = (block: Element | null): boolean => block instanceof HTMLElement && !block.hidden;

/** What may lie over the map without being a window. */
const COVERS = ['setup', 'menu', 'intro-fog'];

/** Whether any window is open. */
export const windowOpen = (): boolean => [...document.querySelectorAll('[id$="-popup"]')].some(visible);

/** Whether a window may open by itself: nothing lies over the map and no trial runs. */
export const nyugodtAblak = (): boolean =>
  !doors.placeCard?.locked() && !COVERS.some((id) => visible(document.getElementById(id))) && !windowOpen();
