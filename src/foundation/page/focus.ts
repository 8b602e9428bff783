/** Focuses `heir` if the focused element is gone: keyboard players would otherwise begin at the top of the page. */
export function inheritFocus(heir: HTMLElement | null | undefined): void {
  if (document.activeElement === document.body) heir?.focus({ preventScroll: true });
}
