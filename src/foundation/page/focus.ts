/** What was pressed last is often gone, and with it the place of those who play by keyboard: this gives them the next. */
export function inheritFocus(heir: HTMLElement | null | undefined): void {
  if (document.activeElement === document.body) heir?.focus({ preventScroll: true });
}
